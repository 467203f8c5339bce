// The target's rings, and the page between two shots. Whole games are played in the journeys.
#include "luckyshot/LuckyShotManager.h"
#include "luckyshot/LuckyShotTarget.h"
#include "luckyshot/UILuckyShotInGamePage.h"
#include "menu/doors/Purchases.h"
#include "rewards/RewardWorld.h"

namespace {

TEST(LuckyShotTarget, FindsTheRingOfABall) {
    RewardWorld world;
    auto& target = SceneObject::Create("Target").Add<LuckyShotTarget>();
    target.Init({});
    const auto rings = [&] {
        std::string found;
        for (float distance : {0.0f, 0.1f, 0.84f, 0.9f, 1.74f, 1.8f, 2.84f, 2.9f}) found += std::to_string(target.GetTargetArea(distance));
        return found;
    };
    EXPECT_EQ(rings(), "11122330");
    target.Animate(1, {0, 1, 0, 0});
    EXPECT_EQ(rings(), "22222330") << "the innermost one that is left covers the cup";
    world.RunFor(1.5f);
    target.RemoveAreaAnimated(2);
    world.RunFor(1);
    EXPECT_EQ(rings(), "33333330");
    EXPECT_EQ(target.GetInnermostTargetArea(), 3);
    target.RemoveAreaAnimated(3);
    world.RunFor(1);
    EXPECT_EQ(rings(), "00000000");
    target.Init({});
    target.Animate(1, {0, 0, 1, 0});
    EXPECT_EQ(rings(), "11133330") << "a ring that was won leaves no gap";
}

/// Sells when the test says so.
struct Cashier : Component, IPurchases {
    void Buy(const std::string&, Ended) override {}
    void Checkout(const std::string& product, std::function<void(Prizes&)>) override { bought += product; }
    std::optional<Offer> Find(const std::string&) const override { return {}; }
    bool HasPaid() const override { return false; }
    std::string bought;
};

struct LuckyWorld : RewardWorld {
    LuckyWorld() {
        manager = &SceneObject::Create("Lucky").Add<LuckyShotManager>();
        cashier = &SceneObject::Create("Cashier").Add<Cashier>();
        ServeRoomsBelow<IPurchases>(cashier.Get());
    }
    UILuckyShotInGamePage& Show(int prizes, int owned, std::vector<int> won = {0, 0, 0, 0}) {
        golf::lucky_shot status;
        status.holeId = 5001;
        status.prizeId = prizes;
        status.secs_until_next_free_lucky_shot = prizes == 1 ? 0 : 3600;
        status.already_won.assign(won.begin(), won.end());
        manager->OnDataReceived(status);
        player->UserProducts->SetLuckyShotOwned(owned);
        Screens().HideAll<UIPage>();
        auto& page = *Screens().Show<UILuckyShotInGamePage>();
        RunFor(1);
        return page;
    }
    Ref<LuckyShotManager> manager;
    Ref<Cashier> cashier;
};

TEST(LuckyShotPage, OffersWhatThePlayerCanDo) {
    constexpr int free = 1, golden = 2;
    struct Case {
        const char* picture;
        int prizes, owned;
        std::vector<int> won;
        bool canShoot, hasPrice, isOver;
    };
    LuckyWorld world;
    for (const Case& test : {Case{"lucky_page_free", free, 2, {0, 0, 0, 0}, true, false, false},
                             Case{"lucky_page_pay", golden, 0, {0, 1, 0, 0}, true, true, false},
                             Case{"lucky_page_golden", golden, 2, {1, 0, 0}, true, false, false},
                             Case{"lucky_page_over", golden, 2, {1, 1, 1, 1}, false, false, true}}) {
        SCOPED_TRACE(test.picture);
        const UILuckyShotInGamePage& page = world.Show(test.prizes, test.owned, test.won);
        EXPECT_EQ(page.btShot->CanBeUsed(), test.canShoot);
        EXPECT_EQ(page.NoShotsContent->IsActive(), test.hasPrice);
        EXPECT_EQ(page.EndLabel->IsActive(), test.isOver);
        world.Photograph(test.picture);
    }
}

TEST(LuckyShotPage, SellsAShotToWhoHasNone) {
    LuckyWorld world;
    UILuckyShotInGamePage& page = world.Show(2, 0);
    world.Tap(page.btShot->Object());
    EXPECT_EQ(world.cashier->bought, "golden_shot_0");
    EXPECT_TRUE(page.btShot->CanBeUsed()) << "it may be tried again";
}

}  // namespace
