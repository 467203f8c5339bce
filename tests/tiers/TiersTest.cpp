#include "config/handlers/TiersConfigurationHandler.h"
#include "content/downloads/SpriteManagers.h"
#include "content/packs/Pack.h"
#include "engine/storage/Settings.h"
#include "matchview/MatchPages.h"
#include "matchview/matchmaking/Matchmaking.h"
#include "matchview/matchmaking/UIMatchmaking.h"
#include "menu/UIHeader.h"
#include "protocol/Request.h"
#include "protocol/Session.h"
#include "tiers/TierStarterKitsManager.h"
#include "tiers/UIStarterKitPopup.h"
#include "tiers/UITierItem.h"
#include "tiers/UITiersPage.h"

/// Kits are offered where there is a shop to buy them.
class UIShopPage final : public UIPage {};
REGISTER(UIShopPage, UIPage) {}

namespace {

class Tiers : public testing::Test {
protected:
    Tiers() {
        TierChoice::ForceToTierId = 0;
        TierChoice::isRematch = false;
        Unlock({1, 2});
    }

    void Unlock(const std::vector<int>& tiers) {
        golf::session_state state;
        for (int id : tiers) {
            golf::tier_status status;
            status.id = static_cast<uint32_t>(id);
            status.status = golf::tier_status::unlocked;
            state.tiers_status.push_back(status);
        }
        world.player->TiersData = std::make_shared<TiersData>(state);
    }
    UITiersPage& Open(GameplayTypes type = GameplayTypes::standard) {
        world.game->SelectedGameplayType = type;
        UITiersPage& page = *world.Screens().Show<UITiersPage>();
        world.RunFor(1);
        return page;
    }
    UITierItem& Card(int tier) {
        for (UITierItem* card : world.Screens().Get<UITiersPage>()->Object().GetAllInChildren<UITierItem>(true))
            if (card->TierId() == tier) return *card;
        throw std::runtime_error("no card of this tier");
    }
    bool IsSearching() { return world.Screens().IsActiveInScene<UIMatchmaking>(); }

    MatchPages world;
};

TEST_F(Tiers, ATapLeadsIntoTheQueueIfTheTierIsOpenAndPaid) {
    Open();
    world.Photograph("tiers");
    world.Tap(Card(1).Object());
    world.RunFor(0.5);
    EXPECT_TRUE(IsSearching());
    EXPECT_EQ(world.match->CurrentSelectedTierId, 1);
    world.Screens().Hide<UIMatchmaking>();
    world.RunFor(0.5);

    world.Screens().Get<UITiersPage>()->TiersScroller->Signal_OnRightRelease();
    world.RunFor(2);
    world.Photograph("tiers_locked");
    world.Tap(Card(3).Object());
    world.RunFor(0.5);
    EXPECT_FALSE(IsSearching()) << "locked";

    world.player->CurrenciesData->SoftCurrency = 49;
    UITiersPage::OnBtPlayRelease(1);
    world.RunFor(0.5);
    EXPECT_FALSE(IsSearching()) << "one coin is missing";
    EXPECT_GT(world.Screens().Popups().ActivePopupsCount(), 0) << "the player learns where coins are";
    world.Screens().HideAll<UIPopup>();
    world.player->UserProducts->UpdateProduct(88001, golf::user_info_update::product, 1, false);
    UITiersPage::OnBtPlayRelease(1);
    world.RunFor(0.5);
    EXPECT_TRUE(IsSearching()) << "with a ticket";
}

TEST_F(Tiers, OpenWhereThePlayerWas) {
    UITiersPage& page = Open();
    page.TiersScroller->Signal_OnRightRelease();
    world.RunFor(2);
    EXPECT_EQ(page.TiersScroller->GetActualTierConfig()->ID, 3);
    world.Screens().HideAll<UIPage>();
    Open(GameplayTypes::rush);
    EXPECT_EQ(page.TiersScroller->GetActualTierConfig()->ID, 2) << "each way to play has its own place";
    world.Screens().HideAll<UIPage>();
    TierChoice::ForceToTierId = 5;
    Open();
    EXPECT_EQ(page.TiersScroller->GetActualTierConfig()->ID, 5);
}

TEST_F(Tiers, OffersAStarterKitOnTheFirstVisitAndAfterMatches) {
    TierStarterKitsManager& kits = *TierStarterKitsManager::GetOrCreate(true);
    kits.OnSessionStateReceived();
    constexpr int kit = 88101;
    const std::string package = "kit_meadow";
    auto& packs = SceneObject::Create("Packs").Add<TierStarterKitsDownloadManager>();
    packs.identifierName = "starter_kits";
    const auto pack = Corvalen::ZOAssetBundles::Pack::Open(ASSETS "/../packs/served/Android_starter_kits/" + package);
    ASSERT_TRUE(pack);
    packs.OnRequestedBundleLoaded(package, pack);
    EXPECT_FALSE(kits.IsStarterKitActive(kit));
    Open();
    EXPECT_TRUE(kits.IsStarterKitActive(kit));
    world.RunFor(1);
    world.Tap(*world.Screens().Get<UITiersPage>()->Object().FindDeep("rootGo"));
    world.RunFor(0.6);
    EXPECT_TRUE(world.Screens().IsActiveInScene<UIStarterKitPopup>());
    world.Photograph("starter_kit_popup");

    kits.OnMatchPlayed(1);
    world.clocks.Advance(86400);
    world.RunFor(1);
    EXPECT_FALSE(kits.IsStarterKitActive(kit));
    EXPECT_FALSE(world.Screens().IsActiveInScene<UIStarterKitPopup>()) << "nothing to offer any more";
    for (int i = 0; i < 6; i++) {
        kits.OnTierVisit(1);
        EXPECT_FALSE(kits.IsStarterKitActive(kit)) << i << " matches";
        kits.OnMatchPlayed(1);
    }
    kits.OnTierVisit(1);
    EXPECT_TRUE(kits.IsStarterKitActive(kit));
    kits.OnSessionStateReceived();
    EXPECT_TRUE(kits.IsStarterKitActive(kit)) << "it goes on with the next session";
}

}  // namespace
