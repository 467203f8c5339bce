#include <climits>

#include "config/player/ProductIdsMapper.h"
#include "engine/data/Log.h"
#include "engine/device/OutsideApps.h"
#include "protocol/Message.h"
#include "rewards/Delivery.h"
#include "rewards/RewardWorld.h"
#include "rewards/boxes/BoxInfo.h"
#include "ui/popups/InputBlock.h"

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

    const LogCapture log;
    for (const int nowhere : {INT_MIN, 0, 5, INT_MAX}) {
        EXPECT_FALSE(boxes.AddTimedBoxInSlot(world.Bag(nowhere, Status::ready))) << nowhere;
        EXPECT_TRUE(log.Contains("slot " + std::to_string(nowhere)));
    }

    boxes.InitTimedBoxes({}, 0);
    EXPECT_EQ(boxes.FullSlotsNumber(), 0);
    EXPECT_TRUE(boxes.TimedBoxesSlots().empty()) << "switched off";
}

TEST(TimedBoxes, BecomeReadyInTime) {
    RewardWorld world;
    BoxesManager& boxes = *world.boxes;
    boxes.InitTimedBoxes({world.Bag(3, Status::collected)}, 0);
    using Answer = golf::start_timed_bag_for_slot_response;
    golf::req answer = world.Message(golf::req::start_timed_bag_for_slot_response);
    boxes.SendStartTimedBoxRequest(2);
    answer.start_timed_bag_for_slot_response_field.Make().result = Answer::timed_bag_being_opened;
    Question::Hear(answer);
    EXPECT_EQ(boxes.InSlot(2)->state, TimedBox::collected);

    boxes.SendStartTimedBoxRequest(2);
    answer.start_timed_bag_for_slot_response_field.Make() = {Answer::success, {world.Bag(3, Status::waiting, 3101, 5)}};
    Question::Hear(answer);
    EXPECT_EQ(boxes.CurrentOpeningTimedBoxTimer(), 5);
    EXPECT_EQ(boxes.InSlot(2)->PriceToOpen(), 1);
    world.RunFor(4.9f);
    EXPECT_EQ(boxes.InSlot(2)->state, TimedBox::waiting);
    EXPECT_GT(boxes.CurrentOpeningTimedBoxTimer(), 1);
    world.RunFor(0.2f);
    EXPECT_EQ(boxes.InSlot(2)->state, TimedBox::ready);
}

void AnswerPayment(golf::open_timed_bag_for_product_response::result_enum result, int paid = 0) {
    golf::req answer = RewardWorld::Message(golf::req::open_timed_bag_for_product_response);
    answer.open_timed_bag_for_product_response_field.Make().result = result;
    if (paid > 0) answer.user_info_update_data = golf::user_info_update{.type = golf::user_info_update::cash, .delta_amount = -paid};
    Question::Hear(answer);
}

TEST(TimedBoxes, AreOpenedForThePriceThatWasAgreed) {
    using Answer = golf::open_timed_bag_for_product_response;
    RewardWorld world;
    BoxesManager& boxes = *world.boxes;
    const uint64_t before = world.Gems();
    boxes.InitTimedBoxes({world.Bag(1, Status::waiting, 3101, 5400), world.Bag(2, Status::collected)}, 0);
    const auto price = static_cast<uint64_t>(boxes.InSlot(0)->PriceToOpen());
    EXPECT_GT(price, 0u);
    boxes.SendOpenWaitingTimedBoxRequest(0);
    AnswerPayment(Answer::insufficient_funds);
    EXPECT_EQ(world.Gems(), before);
    boxes.SendOpenWaitingTimedBoxRequest(0);
    boxes.SendOpenWaitingTimedBoxRequest(1);
    AnswerPayment(Answer::success);
    EXPECT_EQ(world.Gems(), before - price);
    world.RunFor(1);
    EXPECT_TRUE(world.Screens().Get<UIOpenBoxPage>()->IsShown());
    AnswerPayment(Answer::success, 7);
    EXPECT_EQ(world.Gems(), before - price - 7) << "what the server says it took";
    EXPECT_EQ(boxes.InSlot(1)->state, TimedBox::ready);
}

TEST(TimedBoxes, ThatArePaidForLateWaitForATap) {
    RewardWorld world;
    BoxesManager& boxes = *world.boxes;
    boxes.InitTimedBoxes({world.Bag(1, Status::waiting, 3101, 5400), world.Bag(2, Status::ready)}, 0);
    boxes.SendOpenWaitingTimedBoxRequest(0);
    InputBlock other = InputBlock::Hold();
    world.RunFor(3);
    EXPECT_TRUE(world.Screens().FindShown("UIInputBlockingPopup")) << "somebody else still waits";
    other.Release();
    boxes.currentSelectedSlot = 1;
    boxes.OpenTimedBox();
    world.RunFor(2);
    AnswerPayment(golf::open_timed_bag_for_product_response::success);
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
    boxes.AddBoxBought({premium});
    EXPECT_EQ(boxes.GetNextBoxCategory(), common) << "that one was opened before its purchase was shown";
    boxes.ResetBoxes();
    EXPECT_EQ(boxes.GetNextBoxCategory(), std::nullopt);
    boxes.AddBoxBought({premium});
    boxes.OpenMultipleBox(true);
    EXPECT_FALSE(world.Screens().FindShown("UIOpenBoxPage"));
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

constexpr int coins = ProductIdsMapper::SoftCurrency;

TEST(Prizes, ArriveAmongThePlayersThings) {
    RewardWorld world;
    const uint64_t before = world.Coins();
    const Delivery delivery{golf::req()};
    const Prizes prizes = delivery.Take({world.Won(coins, 250, 12), world.Won(6001, 3), world.Won(2999, 1)});
    ASSERT_EQ(prizes.size(), 2u) << "nobody knows the last one";
    EXPECT_EQ(world.Coins(), before) << "not before its card is collected";
    EXPECT_TRUE(prizes[0]->duplicateItem && prizes[0]->duplicateItem->IsDuplicate && prizes[0]->duplicateItem->swapItem == prizes[0].get());
    EXPECT_TRUE(prizes[0]->earning.Credit());
    EXPECT_FALSE(prizes[0]->earning.Credit());
    EXPECT_EQ(world.Coins(), before + 250);

    // A new session has brought the balance: nothing is added to it.
    const Prizes late = delivery.Take({world.Won(coins, 100)});
    world.player->CurrenciesData = std::make_shared<CurrenciesData>();
    EXPECT_FALSE(late[0]->earning.Credit());
    EXPECT_EQ(world.Coins(), 0u);
}

// Whatever brings them, and whoever owns them.
TEST(Prizes, CountAlikeThroughEveryDoor) {
    RewardWorld world;
    const UserProducts& products = *world.player->UserProducts;
    struct Case {
        const char* what;
        int id;
        std::function<int()> owned;
    };
    for (const auto& [what, id, owned] : {
             Case{"cards", 6001, [&] { return world.clubs->GetClubByQuantityId(6001)->Quantity; }},
             Case{"ball power", 9000, [] { return BallPowerManager::Instance()->GetBallPower(9000)->Quantity; }},
             Case{"box", 3000, [&] { return world.boxes->GetBoxAmount(BoxCategory::common); }},
             Case{"ticket", 88001, [&] { return products.GetFreeTicketsAmount(88001); }},
             Case{"golden shot", ProductIdsMapper::LuckyShot, [&] { return products.GetLuckyShotsOwned(); }},
         }) {
        SCOPED_TRACE(what);
        const int before = owned();
        const Delivery delivery{golf::req()};
        delivery.Take({world.Won(id, 2)});
        EXPECT_EQ(owned(), before + 2);
        using Change = golf::user_info_update;
        delivery.Take(std::vector{Change{.type = Change::product, .delta_amount = 1, .final_amount = before + 3, .product_id = id}});
        EXPECT_EQ(owned(), before + 3);
        world.boxes->ParseItemsWon({world.Won(id, 2)});
        EXPECT_EQ(owned(), before + 3) << "the session's state had them";
    }
}

}  // namespace
