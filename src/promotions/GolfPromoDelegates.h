#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "promotions/offers/PromoDelegates.h"

class PackAssets;
namespace Corvalen::ZOAssetBundles {
class Pack;
}
namespace Corvalen::PromoSystem {
class PromoManager;
}

// What the game answers to the promotion engine.

/// Sells through the shop's door, and shows what it brought.
class GolfActionDelegate final : public Corvalen::PromoSystem::ActionDelegate {
public:
    using ActionResult = Corvalen::PromoSystem::ActionResult;
    ActionResult RedirectToTarget(const std::string&, Corvalen::PromoSystem::Offer&) override { return ActionResult::Success; }
    ActionResult Purchase(const std::string& product) override;
};

/// The player, by the numbers that campaigns know.
class GolfDataAccessDelegate final : public Corvalen::PromoSystem::DataAccessDelegate {
public:
    /// The numbers stand in campaigns that exist. Some have a parameter.
    enum class Method {
        UserLevel = 10,
        UserExperiencePoints = 20,
        UserCountryCode = 30,
        LocalDateTime = 40,
        LoginType = 50,
        UserIsPayer = 60,
        UserCompletedTutorial = 70,
        HardCurrencyBalance = 80,
        SoftCurrencyBalance = 90,
        ClientVersion = 100,
        Language = 110,
        Platform = 120,
        GroupForAbTest = 130,           // name of the test
        OwnedQuantityForProduct = 140,  // product id
        IsAppInstalled = 150,           // package id
        UserMlp = 160,
        UserDlp = 170,
        LastPurchasedProduct = 180,
        CanAffordSoftPurchase = 190,  // row of the sheet "purchasesList"
        LastNotAffordableTierId = 200,
    };

    Corvalen::PromoSystem::PropertyValue Execute(int methodId, const std::vector<Json>& parameters) override;
    bool Knows(int methodId) const override { return methodId >= 10 && methodId <= 200 && methodId % 10 == 0; }
    /// Of any product; of a club's cards those that the player has.
    static int OwnedQuantityFor(const std::string& productId);
};

/// Over the home page and over the shop only while nothing else is there and the player's hands are off; at home only when he knows the
/// game.
class GolfLayoutDelegate final : public Corvalen::PromoSystem::LayoutDelegate {
public:
    bool CanShowPromotionDisplayForComponent(const Corvalen::PromoSystem::PromotionComponent& component) override;
    bool CanBeBought(const Corvalen::PromoSystem::OfferConfig& offer) const override;
};

/// Passes on what players do with offers, see PromotionReports.
class GolfHalvernDelegate final : public Corvalen::PromoSystem::AnalyticsDelegate {
public:
    void PostHalvernEvent(const std::string& event, const std::string& switchedBy, const Json& values) override;
};

/// Brings the campaigns, and what their offers look like, from the content server. A pack that can't be had stops nobody but its own
/// offers.
class GolfDeliveryDelegate final : public Corvalen::PromoSystem::DeliveryDelegate, public Tracked {
public:
    /// The list of campaigns, and those of them that run now.
    void RequestPromoConfiguration(Corvalen::PromoSystem::PromoManager& engine);
    /// Those of offers that are over leave memory when nobody has shown them since the last call.
    void UnloadLayouts();
    /// Each campaign is there, or can't be had.
    bool AreConfigurationsLoaded() const { return areConfigurationsLoaded; }

    void RequestVisualAssets(Corvalen::PromoSystem::OfferConfig& offer) override;
    SceneObject* LoadLayoutForOffer(const Corvalen::PromoSystem::PromotionDisplayConfig& display) override;
    std::shared_ptr<const void> HoldLayout(const Corvalen::PromoSystem::PromotionDisplayConfig& display) override;
    void LoadGameAsset(const std::string& pack, std::function<void()> answered) override;
    void UnloadAll() override { loadedBundles.clear(); }

    /// "objects/welcome.xml" is a layout of the pack "welcome". Empty for what names none.
    static std::string PackOf(const std::string& assetPath);

private:
    using Received = std::function<void(const PackAssets* content)>;  // null when it can't be had
    /// Calls back once, unless this has gone; at once when it is here.
    void Fetch(const std::string& pack, Received received);
    void TakeCampaign(const std::string& name, const PackAssets* content);

    Ref<Corvalen::PromoSystem::PromoManager> engine;
    struct BundleUsage {
        std::shared_ptr<PackAssets> bundle;
        std::shared_ptr<const void> usage = std::make_shared<char>();  // each layout that is shown has it, too
    };
    std::map<std::string, BundleUsage> loadedBundles;
    std::set<std::string> unused;  // of them, at the last call of UnloadLayouts
    size_t campaignsToLoad = 0;
    bool areConfigurationsLoaded = false;
};
