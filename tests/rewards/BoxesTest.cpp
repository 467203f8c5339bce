#include "config/player/ProductIdsMapper.h"
#include "engine/device/OutsideApps.h"
#include "rewards/RewardWorld.h"
#include "rewards/boxes/BoxInfo.h"

namespace {

using Status = golf::user_timed_bag;

TEST(TimedBoxes, AreWhatTheServerSays) {
    RewardWorld world;
    BoxesManager& boxes = *world.boxes;
    boxes.InitTimedBoxes({world.Bag(1, Status::empty), world.Bag(2, Status::waiting, 3101, 0), world.Bag(3, Status::collected),
                          world.Bag(9, Status::ready), world.Bag(4, Status::ready, 3999)},
                         0);
    EXPECT_EQ(boxes.FullSlotsNumber(), 2);
    ASSERT_TRUE(boxes.InSlot(1) && boxes.InSlot(2));
    EXPECT_EQ(boxes.InSlot(1)->state, TimedBox::ready) << "it has waited long enough";
    EXPECT_EQ(boxes.InSlot(2)->state, TimedBox::collected);
    EXPECT_FALSE(boxes.IsThereTimedBoxOpening());
    EXPECT_EQ(boxes.TimeToOpeningTimedBox(), -1);

    boxes.InitTimedBoxes({}, 0);
    EXPECT_EQ(boxes.FullSlotsNumber(), 0);
    EXPECT_TRUE(boxes.TimedBoxesSlots().empty()) << "switched off";
}

TEST(TimedBoxes, BecomeReadyInTime) {
    RewardWorld world;
    BoxesManager& boxes = *world.boxes;
    boxes.InitTimedBoxes({world.Bag(3, Status::collected)}, 0);
    boxes.SendStartTimedBoxRequest(2);
    golf::start_timed_bag_for_slot_response answer;
    answer.result = golf::start_timed_bag_for_slot_response::timed_bag_being_opened;
    boxes.ReceivedStartTimedBoxResponse(answer);
    EXPECT_EQ(boxes.InSlot(2)->state, TimedBox::collected);

    boxes.SendStartTimedBoxRequest(2);
    answer.result = golf::start_timed_bag_for_slot_response::success;
    answer.user_timed_bags = {world.Bag(3, Status::waiting, 3101, 5)};
    boxes.ReceivedStartTimedBoxResponse(answer);
    EXPECT_EQ(boxes.CurrentOpeningTimedBoxTimer(), 5);
    EXPECT_EQ(boxes.InSlot(2)->PriceToOpen(), 1);
    world.RunFor(4.9f);
    EXPECT_EQ(boxes.InSlot(2)->state, TimedBox::waiting);
    EXPECT_GT(boxes.CurrentOpeningTimedBoxTimer(), 1);
    world.RunFor(0.2f);
    EXPECT_EQ(boxes.InSlot(2)->state, TimedBox::ready);
}

TEST(TimedBoxes, AreOpenedForThePriceThatWasAgreed) {
    RewardWorld world;
    BoxesManager& boxes = *world.boxes;
    const uint64_t before = world.Gems();
    boxes.InitTimedBoxes({world.Bag(1, Status::waiting, 3101, 5400)}, 0);
    const int price = boxes.InSlot(0)->PriceToOpen();
    EXPECT_GT(price, 0);
    boxes.SendOpenWaitingTimedBoxRequest(0);
    golf::open_timed_bag_for_product_response answer;
    answer.result = golf::open_timed_bag_for_product_response::insufficient_funds;
    boxes.ReceivedOpenWaitingTimedBoxResponse(answer, false);
    EXPECT_EQ(world.Gems(), before);
    answer.result = golf::open_timed_bag_for_product_response::success;
    boxes.ReceivedOpenWaitingTimedBoxResponse(answer, false);
    EXPECT_EQ(world.Gems(), before - static_cast<uint64_t>(price));
    world.RunFor(1);
    EXPECT_TRUE(world.Screens().Get<UIOpenBoxPage>()->IsShown());
}

TEST(TimedBoxes, ThatArePaidForLateWaitForATap) {
    RewardWorld world;
    BoxesManager& boxes = *world.boxes;
    const uint64_t before = world.Gems();
    boxes.InitTimedBoxes({world.Bag(1, Status::waiting, 3101, 5400), world.Bag(2, Status::ready)}, 0);
    const int price = boxes.InSlot(0)->PriceToOpen();
    boxes.SendOpenWaitingTimedBoxRequest(0);
    world.RunFor(3);
    boxes.currentSelectedSlot = 1;
    boxes.OpenTimedBox();
    world.RunFor(2);
    golf::open_timed_bag_for_product_response answer;
    answer.result = golf::open_timed_bag_for_product_response::success;
    boxes.ReceivedOpenWaitingTimedBoxResponse(answer, false);
    EXPECT_EQ(world.Gems(), before - static_cast<uint64_t>(price));
    EXPECT_EQ(boxes.InSlot(0)->state, TimedBox::ready);
    EXPECT_EQ(boxes.currentSelectedSlot, 1) << "the one that is being opened";
    world.RunFor(1);
    EXPECT_FALSE(world.Screens().FindShown("UIInputBlockingPopup"));
}

TEST(OwnedBoxes, OpenInTheirOrderAndBoughtOnesFirst) {
    using enum BoxCategory;
    RewardWorld world;
    BoxesManager& boxes = *world.boxes;
    std::map<BoxCategory, int> ids;
    for (int id = 3000; id < 3100; id++)
        if (const BoxConfig* config = ConfigurationHandlers::Current().BoxesConfigs->GetBoxConfig(id)) ids.emplace(config->Category, id);
    boxes.AddBoxes(ids.at(vip), 1);
    boxes.AddBoxes(ids.at(common), 1);
    boxes.AddBoxes(3101, 3);  // a timed one doesn't count
    EXPECT_EQ(boxes.GetAllBoxesAmount(), 2);
    EXPECT_EQ(boxes.GetNextBoxCategory(), common);
    EXPECT_EQ(boxes.GetNextNextBoxCategory(), vip);
    boxes.AddBoxBought({vip});
    EXPECT_EQ(boxes.GetNextBoxCategory(), vip);
    EXPECT_EQ(boxes.GetNextBoxCategory(), common) << "the bought one was taken off its list";
    boxes.ResetBoxes();
    EXPECT_EQ(boxes.GetNextBoxCategory(), std::nullopt);
}

TEST(Odds, StandInAPopupOrOnAPageOfTheWeb) {
    constexpr const char* page = "https://odds.example.com/boxes";
    RewardWorld world;
    std::string opened;
    Browser::Redirect([&](const std::string& address) { opened = address; });
    OddsEntry& entry = SceneObject::Create("odds").Add<OddsEntry>();
    entry.EntryID = "shop_boxes";
    entry.Signal_OnInfoButtonClick();
    EXPECT_EQ(std::exchange(opened, {}), page) << "there is nothing to say";

    entry.titleID = "options_odds";
    entry.descID = "options_odds_descr";
    entry.Signal_OnInfoButtonClick();
    world.RunFor(0.6f);
    auto& popup = *world.Screens().Get<UIOddsInfoPopup>();
    ASSERT_TRUE(popup.IsShown());
    world.Photograph("odds");
    popup.Signal_OnViewLinkRelease();
    EXPECT_EQ(opened, page);
    Browser::Redirect(nullptr);
}

TEST(Prizes, ArriveAmongThePlayersThings) {
    RewardWorld world;
    Club& club = *world.clubs->GetClubByQuantityId(6001);
    const int cards = club.Quantity;
    const uint64_t coins = world.Coins();
    const Prizes prizes =
        world.boxes->ParseItemsWon({world.Won(ProductIdsMapper::SoftCurrency, 250, 12), world.Won(6001, 3), world.Won(2999, 1)});
    ASSERT_EQ(prizes.size(), 2u) << "nobody knows the last one";
    EXPECT_EQ(world.Coins(), coins) << "not before its card is collected";
    EXPECT_TRUE(prizes[0]->duplicateItem && prizes[0]->duplicateItem->IsDuplicate && prizes[0]->duplicateItem->swapItem == prizes[0].get());
    EXPECT_EQ(club.Quantity, cards + 3);

    EXPECT_TRUE(prizes[0]->earning.Credit());
    EXPECT_FALSE(prizes[0]->earning.Credit());
    EXPECT_EQ(world.Coins(), coins + 250);

    // A new session has brought the balance: nothing is added to it.
    const Prizes late = world.boxes->ParseItemsWon({world.Won(ProductIdsMapper::SoftCurrency, 100)});
    world.player->CurrenciesData = std::make_shared<CurrenciesData>();
    EXPECT_FALSE(late[0]->earning.Credit());
    EXPECT_EQ(world.Coins(), 0u);
}

}  // namespace
