// A player makes a club better, and wears what was won.
#include <algorithm>

#include "config/TerrainType.h"
#include "config/player/PlayerData.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "customization/screens/UICustomizationTabsPage.h"
#include "engine/storage/Files.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "menu/Menu.h"
#include "net/GameStatus.h"
#include "protocol/Settings.h"
#include "social/profile/UIUserDataContent.h"
#include "ui/screens/UIManager.h"

namespace {

class CustomizeJourney : public testing::Test {
protected:
    CustomizeJourney() { Enter(); }
    void Enter() {
        journey.StartGame();
        ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && UIManager::Instance->FindShown("UIMain"); }));
        journey.Pass(1);
    }
    /// While the player is away, the server has given this.
    void ComeBackWith(const std::map<int, int>& products) {
        const std::string id = PlayerData::Instance()->Id();
        journey.EndGame();
        journey.Server().Run([&] {
            Client& client = *journey.Server().Find(id);
            for (auto [product, quantity] : products) client.player.Give(product, quantity);
            journey.Server().Save(client);
        });
        Enter();
    }
    golf::customization_info KnownToServer() {
        golf::customization_info worn;
        journey.Server().Run([&] { worn = journey.Server().Find(PlayerData::Instance()->Id())->player.state.equipped_items.OrDefault(); });
        return worn;
    }
    UICustomizationItem* CellOf(int itemId) {
        for (UICustomizationItem* cell :
             UIManager::Instance->Get<UICustomizationTabsPage>()->Object().GetAllInChildren<UICustomizationItem>())
            if (cell->ItemId() == itemId && cell->IndexInScroller > 0) return cell;
        return nullptr;
    }
    UIClubItem* CardOf(int clubId) {
        for (UIClubItem* card : UIManager::Instance->Get<UICustomizationTabsPage>()->Object().GetAllInChildren<UIClubItem>())
            if (card->ClubId() == clubId && card->IndexInScroller > 0) return card;
        return nullptr;
    }
    Journey journey;
    Golfer golfer{journey};
};

TEST_F(CustomizeJourney, UpgradesAClubAndWearsWhatWasWon) {
    ComeBackWith({{6000, 5}, {501, 1}, {6001, 2}, {6, 1}, {1007, 1}, {8000, 5000}});
    PlayerData& player = *PlayerData::Instance();
    const uint64_t coins = player.CurrenciesData->SoftCurrency, gems = player.CurrenciesData->HardCurrency;
    journey.Tap("Customize");
    ASSERT_TRUE(journey.Play([&] { return CardOf(500) != nullptr; }));
    journey.Pass(1);
    journey.TakePicture("customize_clubs");

    CardOf(500)->Signal_OnClubUpgradeRelease();
    EXPECT_TRUE(journey.Play([&] { return ClubsManager::Instance()->GetClub(500)->Level == 2; }));
    EXPECT_EQ(player.CurrenciesData->SoftCurrency, coins - 50);
    EXPECT_EQ(player.CurrenciesData->HardCurrency, gems + 1);
    EXPECT_TRUE(journey.Play([&] { return UICustomizationTabsPage::ActiveAnimations == 0; }));
    CardOf(501)->Signal_OnEquipRelease();
    EXPECT_TRUE(journey.Play([&] { return std::ranges::count(KnownToServer().clubs, 501) == 1; }));

    journey.Tap("effects");
    journey.Pass(1);
    PlayerCustomizationDataManager::Instance()->EquipBallItem(6);
    EXPECT_TRUE(journey.Play([&] { return std::ranges::count(KnownToServer().ball_items, 6) == 1; }));
    journey.TakePicture("customize_balls");

    // All of it is there again.
    journey.EndGame();
    Enter();
    EXPECT_EQ(ClubsManager::Instance()->GetClub(500)->Level, 2);
    EXPECT_EQ(PlayerData::Instance()->CurrenciesData->SoftCurrency, coins - 50);
    EXPECT_EQ(PlayerData::Instance()->CurrenciesData->HardCurrency, gems + 1);
    EXPECT_TRUE(ClubsManager::Instance()->IsEquipped(501));
    EXPECT_TRUE(PlayerCustomizationDataManager::Instance()->IsEquipped(CustomizationSlotId::BallItems, 6));
    journey.TakePicture("home_with_ball");
}

TEST_F(CustomizeJourney, WhatTheProfileShowsLeadsToItsSection) {
    const auto openProfile = [&] {
        Menu::Open("UIUserProfilePage");
        EXPECT_TRUE(journey.Until([] { return UIManager::Instance->FindShown("UIUserProfilePage") != nullptr; }));
        journey.Pass(1);
        return UIManager::Instance->FindShown("UIUserProfilePage")->Object().GetInChildren<UIUserDataContent>();
    };
    const auto opensWith = [&](const std::string& section) {
        EXPECT_TRUE(journey.Until([] { return UIManager::Instance->FindShown("UICustomizationTabsPage") != nullptr; }));
        journey.Pass(1);
        const UICustomizationTabsPage& page = *UIManager::Instance->Get<UICustomizationTabsPage>();
        const UISectionScroller& scroller = section == "Sand" ? *page.clubsScroller : *page.effectsScroller;
        EXPECT_TRUE(scroller.Object().IsActive());
        EXPECT_EQ(UICustomizationTabsPage::AreaToBeShownAtStartUp, section);
        journey.TakePicture("customize_from_profile_" + section);
    };
    for (UIClubItem* card : openProfile()->Object().GetAllInChildren<UIClubItem>())
        if (ClubsManager::Instance()->GetClub(card->ClubId())->Terrain() == TerrainType::Sand) card->Get<Button>()->Clicked.Raise();
    opensWith("Sand");
    openProfile()->Signal_OnItemRelease(static_cast<int>(EquipmentUIGroups::ballTrail));
    opensWith("ballTrail");
}

// The look of a ball comes in a pack, while the player looks at its empty place.
TEST_F(CustomizeJourney, ALookArrives) {
    constexpr int pufferfish = 26, itsPack = 1;
    journey.EndGame();
    Files::Delete(Files::PlayerFolder() + "/AssetBundles");
    journey.Files().Answer("/balls_1", FileAnswer::Never);
    Enter();
    ComeBackWith({{pufferfish, 1}});
    journey.Tap("Customize");
    journey.Pass(1);
    journey.Tap("effects");
    ASSERT_TRUE(journey.Play([&] { return CellOf(pufferfish) != nullptr; }));
    EXPECT_FALSE(CellOf(pufferfish)->IcoImage->Object().IsActive());
    journey.TakePicture("a_look_is_missing");

    journey.Files().AnswerRight();
    EXPECT_TRUE(journey.Play([&] { return CellOf(pufferfish)->IcoImage->Object().IsActive(); }, 60));
    CellOf(pufferfish)->Signal_OnRelease();
    EXPECT_TRUE(journey.Play([&] { return std::ranges::count(KnownToServer().ball_items, pufferfish) == 1; }));
    journey.TakePicture("a_look_has_come");
    const auto isToldToServer = [&] {
        golf::bundles_status packs;
        journey.Server().Run(
            [&] { packs = journey.Server().Find(PlayerData::Instance()->Id())->player.Recall<golf::bundles_status>("content packs"); });
        return std::ranges::count(packs.downloaded, itsPack) == 1;
    };
    EXPECT_TRUE(journey.Play(isToldToServer));

    journey.EndGame();
    journey.Files().Answer("customization", FileAnswer::Missing);
    Enter();
    EXPECT_TRUE(journey.Play([] {
        return PlayerCustomizationDataManager::Instance()->IsEquipped(CustomizationSlotId::BallItems, pufferfish);
    })) << "the device has kept it";
}

TEST_F(CustomizeJourney, EverybodySeesItInAMatch) {
    ComeBackWith({{21, 1}, {1010, 1}, {1505, 1}});
    PlayerCustomizationDataManager& worn = *PlayerCustomizationDataManager::Instance();
    for (int item : {21, 1010, 1505}) worn.EquipBallItem(item);
    journey.Pass(0.5);
    journey.Tap("btClassic");
    ASSERT_TRUE(journey.Play([] { return UIManager::Instance->FindShown("UITiersPage") != nullptr; }, 5));
    journey.Pass(1);
    journey.Tap("TierLogo");
    ASSERT_TRUE(journey.Play([] { return GameStatus::Instance()->CurrentGameState() == GameStateTypes::PlayingStandard; }, 60));
    journey.Pass(2);

    const auto wornBy = [](const GolfPlayer& player) { return player.Get<CharacterCustomizationHandler>()->GetEquippedItems(); };
    const Match& match = *Match::Instance();
    EXPECT_EQ(wornBy(*match.ThePlayer), (std::vector<int>{21, 1010, 1505}));
    for (const Ref<GolfPlayer>& other : match.GetPlayers()) EXPECT_EQ(wornBy(*other).size(), 3u) << other->PlayerDisplayName();
    journey.TakePicture("worn_on_the_tee");
    golfer.PlayUntil([&] { return match.ThePlayer->IsMoving(); }, 20);
    journey.Pass(0.5);
    journey.TakePicture("worn_in_flight");
}

}  // namespace
