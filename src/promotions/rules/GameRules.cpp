// What rules know of the player, and what they can do.
#include <algorithm>

#include "config/TerrainType.h"
#include "config/player/PlayerData.h"
#include "customization/clubs/ClubsManager.h"
#include "engine/objects/TypeInfo.h"
#include "engine/storage/Settings.h"
#include "gameplay/state/MatchState.h"
#include "promotions/GolfPromoEvents.h"
#include "promotions/PromotionReports.h"
#include "promotions/offers/PromoManager.h"
#include "promotions/rules/GolfRuledActions.h"
#include "promotions/rules/Parameters.h"

using namespace Orv_RuledActions;

namespace {

// Amounts

struct CurrentCoinsAmount final : RangeComparisonRule {
    int64_t CurrentValue() const override { return static_cast<int64_t>(PlayerData::Instance()->CurrenciesData->SoftCurrency); }
};
struct CurrentGemsAmount final : RangeComparisonRule {
    int64_t CurrentValue() const override { return static_cast<int64_t>(PlayerData::Instance()->CurrenciesData->HardCurrency); }
};
struct UserLevel final : RangeComparisonRule {
    int64_t CurrentValue() const override { return PlayerData::Instance()->ActivityDetails->Level(); }
};
struct LastMatchTier final : RangeComparisonRule {
    int64_t CurrentValue() const override { return MatchState::Instance() ? MatchState::Instance()->CurrentSelectedTierId : 0; }
};
struct SecondsFromInstallation final : RangeComparisonRule {
    int64_t CurrentValue() const override { return RuledActionData::SecondsFromInstallation(); }
};

template <RuleCounter counter, bool onlyCurrentUser>
struct CounterRule : RangeComparisonRule {
    int64_t CurrentValue() const override {
        return static_cast<int64_t>(GolfRuledActions::Instance()->Data.GetCounter(counter, onlyCurrentUser));
    }
};
struct WinStreak final : CounterRule<RuleCounter::WinStreak, true> {};
struct LoseStreak final : CounterRule<RuleCounter::LoseStreak, true> {};
struct PlayedMatchesAmount_UserIndependent final : CounterRule<RuleCounter::PlayedMatches, false> {};
struct WatchedVideoAdsAmount_UserIndependent final : CounterRule<RuleCounter::WatchedVideoAds, false> {};
struct OpenedTimedChestsAmount_UserIndependent final : CounterRule<RuleCounter::OpenedTimedChests, false> {};
struct TotalPlaytimeSeconds_UserIndependent final : CounterRule<RuleCounter::TotalPlaytimeSeconds, false> {};

// Clubs

/// {"terrainType": 1, "clubId": 512}: one of them may be missing.
struct CustomClubRule : Rule {
    void Initialize(const Json& parameters) override {
        Assert(parameters.Has("terrainType") || parameters.Has("clubId"), "Expected Key 'terrainType' or 'clubId'");
        if (parameters.Has("terrainType")) terrainType = WholeNumber(parameters["terrainType"]);
        if (parameters.Has("clubId")) clubId = WholeNumber(parameters["clubId"]);
        Assert(std::in_range<int>(terrainType) && std::in_range<int>(clubId), "no club and no terrain has such a number");
    }

protected:
    /// In the bag for the terrain that was named; null for none.
    const Club* EquippedForTerrain() const {
        return ClubsManager::Instance()->GetEquippedClubForTerrainType(static_cast<TerrainType>(terrainType));
    }
    int64_t terrainType = -1, clubId = -1;
};

struct CurrentEquippedClub final : CustomClubRule {
    bool ConditionIsMet() override {
        if (terrainType < 0) return ClubsManager::Instance()->IsEquipped(static_cast<int>(clubId));
        const Club* club = EquippedForTerrain();
        return club && club->ID() == clubId;
    }
};
struct LastUpgradedClub final : CustomClubRule {
    bool ConditionIsMet() override {
        const int last = GolfRuledActions::Instance()->Data.LastUpgradedClubID;
        if (terrainType < 0) return last == clubId;
        const Club* club = EquippedForTerrain();
        return club && club->ID() == last;
    }
};

/// Compares a number of one club in the bag; -1 when it isn't there.
struct CustomClubUpgradeCostRangeComparisonRule : CustomClubRule {
    void Initialize(const Json& parameters) final {
        CustomClubRule::Initialize(parameters);
        Assert(parameters.Has("value") || parameters.Has("range"), "Missing one of the following keys: 'value', 'range'");
        comparison.Initialize(parameters);
    }
    bool ConditionIsMet() final {
        ClubsManager& clubs = *ClubsManager::Instance();
        const int id = static_cast<int>(clubId);
        const Club* club = clubId < 0 ? EquippedForTerrain() : clubs.IsEquipped(id) ? clubs.GetClub(id) : nullptr;
        return comparison.IsMetBy(club ? Amount(*club) : -1);
    }
    virtual int64_t Amount(const Club& club) const = 0;

private:
    Comparison comparison;
};
struct CurrentEquippedClubUpgradeCost final : CustomClubUpgradeCostRangeComparisonRule {
    int64_t Amount(const Club& club) const override { return club.UpgradeCost(); }
};
struct CurrentEquippedClubUpgradeCardsNeeded final : CustomClubUpgradeCostRangeComparisonRule {
    int64_t Amount(const Club& club) const override { return club.getQuantityForTheNextLevel() - club.getQuantity(false); }
};

// Purchases

struct LastPurchasedProduct final : Rule {
    void Initialize(const Json& parameters) override { product = Word(OnlyValue(parameters)); }
    bool ConditionIsMet() override { return GolfRuledActions::Instance()->Data.CurrentPurchasedProductID == product; }

private:
    std::string product;
};
struct LastPurchasedProductIsContainedInto final : Rule {
    void Initialize(const Json& parameters) override {
        const Json& list = OnlyValue(parameters);
        Assert(list.IsList(), "the products are no list");
        for (const Json& product : list.Items()) products.push_back(Word(product));
    }
    bool ConditionIsMet() override {
        return std::ranges::find(products, GolfRuledActions::Instance()->Data.CurrentPurchasedProductID) != products.end();
    }

private:
    std::vector<std::string> products;
};

// Actions

/// For trying a rule out.
struct TestAction final : OneParameterNamedValueActionRule {
    void Execute() override {}
};
struct TriggerPromoActivationAction final : OneParameterNamedValueActionRule {
    void Execute() override { GolfPromoEvents::TriggerStartEvent(value); }
};
struct SendAdjustEventAction final : OneParameterNamedValueActionRule {
    void Execute() override { PromotionReports::AttributionEvent.Raise(value); }
};
/// Once on this device, whoever plays.
struct SendAdjustEventOneTimeAction final : OneParameterNamedValueActionRule {
    void Execute() override {
        Settings& settings = Settings::Player();
        const std::string key = "ppk_adj_onetime_" + value;
        if (settings.GetInt(key) != 0) return;
        PromotionReports::AttributionEvent.Raise(value);
        settings.SetInt(key, 1);
    }
};

}  // namespace

REGISTER(CurrentCoinsAmount, Rule) {}
REGISTER(CurrentGemsAmount, Rule) {}
REGISTER(UserLevel, Rule) {}
REGISTER(LastMatchTier, Rule) {}
REGISTER(SecondsFromInstallation, Rule) {}
REGISTER(WinStreak, Rule) {}
REGISTER(LoseStreak, Rule) {}
REGISTER(PlayedMatchesAmount_UserIndependent, Rule) {}
REGISTER(WatchedVideoAdsAmount_UserIndependent, Rule) {}
REGISTER(OpenedTimedChestsAmount_UserIndependent, Rule) {}
REGISTER(TotalPlaytimeSeconds_UserIndependent, Rule) {}
REGISTER(CurrentEquippedClub, Rule) {}
REGISTER(LastUpgradedClub, Rule) {}
REGISTER(CurrentEquippedClubUpgradeCost, Rule) {}
REGISTER(CurrentEquippedClubUpgradeCardsNeeded, Rule) {}
REGISTER(LastPurchasedProduct, Rule) {}
REGISTER(LastPurchasedProductIsContainedInto, Rule) {}
REGISTER(TestAction, RuleAction) {}
REGISTER(TriggerPromoActivationAction, RuleAction) {}
REGISTER(SendAdjustEventAction, RuleAction) {}
REGISTER(SendAdjustEventOneTimeAction, RuleAction) {}
