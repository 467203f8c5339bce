// Popups with things that the player has just got. Pictures go to the build's folder "pictures".
#include "config/player/ProductIdsMapper.h"
#include "menu/doors/PrizePopup.h"
#include "rewards/RewardWorld.h"
#include "rewards/boxes/BoxInfo.h"
#include "rewards/prizes/UIGenericPrizePopup.h"
#include "rewards/prizes/UIMultiplePrizePopup.h"

namespace {

using golf::user_info_update;

user_info_update Update(user_info_update::type_enum type, int product, int amount) {
    user_info_update update;
    update.type = type;
    update.product_id = product;
    update.delta_amount = amount;
    return update;
}

TEST(PrizePopup, PaysOnceHoweverItCloses) {
    for (int taps : {0, 1, 3}) {
        SCOPED_TRACE(taps);
        RewardWorld world;
        SceneObject::Create("Prizes").Add<PrizePopupService>();
        const uint64_t gems = world.Gems();
        int told = 0;
        RoomAbove<IPrizePopup>()->Show(
            {.titleKey = "upgrade_prize_title", .amount = 25, .productId = ProductIdsMapper::HardCurrency, .collected = [&] { told++; }});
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

TEST(PrizeList, ShowsWhatCameAndOpensTheBoxes) {
    RewardWorld world;
    auto& popup = *world.Screens().Show<UIMultiplePrizePopup>();
    popup.Setup(
        {Update(user_info_update::product, 60001, 1), Update(user_info_update::coins, 0, 1500), Update(user_info_update::product, 6001, 5),
         Update(user_info_update::product, 3001, 2), Update(user_info_update::cash, 0, 40)},
        {}, false);
    world.RunFor(0.6f);
    world.Photograph("prizes");
    EXPECT_EQ(popup.PrizeRoot->ChildCount(), 4) << "the offer itself isn't a prize";
    const uint64_t coins = world.Coins();
    popup.Signal_OnCollectRelease();
    popup.Signal_OnCollectRelease();
    world.RunFor(4);
    EXPECT_EQ(world.Coins(), coins) << "whoever shows it has applied the changes";
    EXPECT_FALSE(popup.IsShown());
    EXPECT_TRUE(world.Screens().Get<UIOpenBoxPage>()->IsShown());
}

}  // namespace
