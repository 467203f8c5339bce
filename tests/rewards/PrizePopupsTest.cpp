// Popups with things that the player has just got. Pictures go to the build's folder "pictures".
#include "config/player/ProductIdsMapper.h"
#include "menu/doors/PrizePopup.h"
#include "rewards/RewardWorld.h"
#include "rewards/boxes/BoxInfo.h"
#include "rewards/prizes/UIGenericPrizePopup.h"
#include "rewards/prizes/UIMultiplePrizePopup.h"

namespace {

TEST(PrizePopup, PaysOnceHoweverItCloses) {
    for (int taps : {0, 1, 3}) {
        SCOPED_TRACE(taps);
        RewardWorld world;
        SceneObject::Create("Prizes").Add<PrizePopupService>();
        const uint64_t gems = world.Gems();
        int told = 0;
        RoomAbove<IPrizePopup>()->Show(
            {.titleKey = "upgrade_prize_title", .item = BoxItem::Make(ProductIdsMapper::HardCurrency, 25), .collected = [&] { told++; }});
        world.RunFor(0.6f);
        if (taps == 0) world.Photograph("prize");
        auto& popup = *world.Screens().Get<UIGenericPrizePopup>();
        for (int tap = 0; tap < taps; tap++) popup.Signal_OnContinueRelease();
        if (taps == 0) world.Screens().Hide(popup);
        world.RunFor(2.5f);
        EXPECT_FALSE(popup.IsShown());
        EXPECT_EQ(world.Gems(), gems + 25);
        EXPECT_EQ(told, 1);
    }
}

TEST(PrizePopup, TheNextOneMayComeWhileItLeaves) {
    RewardWorld world;
    SceneObject::Create("Prizes").Add<PrizePopupService>();
    const uint64_t gems = world.Gems();
    std::string collected;
    const auto give = [&](char name) {
        RoomAbove<IPrizePopup>()->Show({.titleKey = "missions_reward",
                                        .item = BoxItem::Make(ProductIdsMapper::HardCurrency, 25),
                                        .collected = [&collected, name] { collected += name; }});
    };
    give('a');
    world.RunFor(0.6f);
    auto& popup = *world.Screens().Get<UIGenericPrizePopup>();
    world.Screens().Hide(popup);
    ASSERT_TRUE(popup.IsHiding());
    give('b');
    world.RunFor(0.6f);
    EXPECT_EQ(collected, "a");
    EXPECT_EQ(world.Gems(), gems + 25);
    EXPECT_TRUE(popup.IsShown());
}

TEST(PrizePopup, PaysWhatIsInABoxThatNobodyOpens) {
    RewardWorld world;
    SceneObject::Create("Prizes").Add<PrizePopupService>();
    const uint64_t gems = world.Gems();
    RoomAbove<IPrizePopup>()->Show({.titleKey = "gift_facebook_login_title",
                                    .item = BoxItem::Make(3101, 1),
                                    .contents = {BoxItem::Make(ProductIdsMapper::HardCurrency, 25)}});
    world.RunFor(0.6f);
    world.Screens().HideAll<UIPopup>();
    EXPECT_EQ(world.Gems(), gems + 25);
}

TEST(PrizeList, PaysOnceAndOpensTheBoxes) {
    struct Case {
        const char* name;
        bool isCollected, goesOn;  // by an action of the caller's
    };
    for (const auto& [name, isCollected, goesOn] :
         {Case{"collected", true, false}, Case{"closed by something else", false, false}, Case{"the caller goes on", true, true}}) {
        SCOPED_TRACE(name);
        RewardWorld world;
        const uint64_t coins = world.Coins(), gems = world.Gems();
        world.boxes->AddBoxes(3001, 2);  // their delivery did that
        auto& popup = *world.Screens().Show<UIMultiplePrizePopup>();
        popup.Setup({BoxItem::Make(60001, 1), BoxItem::Make(ProductIdsMapper::SoftCurrency, 1500), BoxItem::Make(6001, 5),
                     BoxItem::Make(3001, 2), BoxItem::Make(ProductIdsMapper::HardCurrency, 40)},
                    goesOn ? [] {} : std::function<void()>(), false);
        world.RunFor(0.6f);
        if (isCollected) world.Photograph("prizes");
        EXPECT_EQ(popup.PrizeRoot->ChildCount(), 4) << "the offer itself isn't a prize";
        EXPECT_EQ(world.Coins(), coins) << "not yet";
        if (isCollected) {
            popup.Signal_OnCollectRelease();
            popup.Signal_OnCollectRelease();
        } else {
            world.Screens().Hide(popup);
        }
        world.RunFor(4);
        EXPECT_EQ(world.Coins(), coins + 1500);
        EXPECT_EQ(world.Gems(), gems + 40);
        EXPECT_FALSE(popup.IsShown());
        EXPECT_EQ(world.Screens().Get<UIOpenBoxPage>()->IsShown(), isCollected && !goesOn);
    }
}

}  // namespace
