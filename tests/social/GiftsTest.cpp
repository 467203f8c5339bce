#include "config/handlers/SocialConfigurationHandler.h"
#include "protocol/Message.h"
#include "social/SocialWorld.h"

namespace {

using Action = golf::gift_action_type;
using Status = golf::gift_action_result;

class GiftsTest : public testing::Test {
protected:
    GiftsTest() {
        world.friends->OnFriendsListReceived({SocialWorld::Friend("a", "Anna"), SocialWorld::Friend("b", "Bert")});
        world.gifts->OnGiftFlowEnd.Do(&*world.gifts,
                                      [this](const GolfGifts::Outcome& outcome) { ended = outcome.success ? "ok" : "failed"; });
    }
    static golf::gifting_exchange From(const std::string& id, uint32_t coins) {
        golf::gifting_exchange received;
        received.other_party = golf::gifting_exchange_party{.user_id = id};
        received.amount = coins;
        return received;
    }
    void Receive(const golf::session_state& state) {
        world.gifts->OnSessionStateReceived(state, false);
        world.gifts->OnFriendsListReceived();
    }
    static void Answer(Status::status_type status) {
        golf::req answer = golf::Message(golf::req::gift_action_response);
        answer.gift_action_response_data.Make().status = status;
        Question::Hear(answer);
    }
    uint64_t Coins() const { return world.player->CurrenciesData->SoftCurrency; }

    SocialWorld world;
    std::string ended;
};

TEST_F(GiftsTest, EndAsTheServerSays) {
    struct Case {
        const char* what;
        std::vector<Status::status_type> answers;  // to the gift that goes back, and for the one that came
        const char* ended;
        uint64_t coins;
        size_t left;
    };
    for (const auto& [what, answers, outcome, coins, left] :
         {Case{"all is well", {Status::success, Status::success}, "ok", 50, 0},
          Case{"sent one today", {Status::too_soon, Status::success}, "failed", 50, 0},
          Case{"collected on another device", {Status::success, Status::already_consumed}, "failed", 0, 0},
          Case{"the server has trouble", {Status::internal_error, Status::internal_error}, "failed", 0, 1},
          Case{"no answer", {}, "failed", 0, 1}}) {
        SCOPED_TRACE(what);
        golf::session_state state;
        state.last_received_gifts = {From("a", 50)};
        Receive(state);
        const uint64_t before = Coins();
        ended.clear();
        world.gifts->AcceptGiftAndReturn("a");
        for (Status::status_type status : answers) Answer(status);
        world.RunFor(answers.empty() ? 6 : 0.1);
        EXPECT_EQ(ended, outcome);
        EXPECT_EQ(Coins() - before, coins);
        EXPECT_EQ(world.gifts->GetAllReceivedGifts().size(), left);
        EXPECT_FALSE(UIManager::Instance->FindShown("UIInputBlockingPopup")) << "the player can go on";
    }
    Answer(Status::success), Answer(Status::success);
    EXPECT_EQ(world.gifts->GetAllReceivedGifts().size(), 0u) << "an answer counts, however late";
}

TEST_F(GiftsTest, WaitADayWhateverTheClockSays) {
    constexpr double day = 86400;
    world.gifts->SendGifts({"a"});
    Answer(Status::success);
    world.RunFrame();
    const auto canSend = [](const char* id) {
        GiftCooldowns afterANewStart("gifts_cooldowns");
        return afterANewStart.HasElapsed(id);
    };
    EXPECT_TRUE(canSend("b"));
    EXPECT_FALSE(canSend("a"));
    world.clocks.SetUtcOffset(10 * 3600);
    EXPECT_FALSE(canSend("a")) << "travelling doesn't help";
    world.clocks.SetWall(1'700'000'000);
    EXPECT_FALSE(canSend("a"));
    world.clocks.Advance(day);
    EXPECT_TRUE(canSend("a")) << "and nobody waits for longer because the clock was set back";
}

TEST_F(GiftsTest, AnInboxShowsWhatCanBeDone) {
    golf::session_state state;
    state.last_received_gifts = {From(GiftingConfigData().FreeGiftUserId(), 100), From("a", 40), From("a", 20), From("nobody", 10)};
    state.last_received_gift_requests = {From("a", 0), From("b", 0)};
    Receive(state);
    EXPECT_EQ(world.gifts->GetAllReceivedGifts().size(), 2u) << "one for each friend, and none of who has no name";
    ASSERT_EQ(world.gifts->GetAllFullfillableGiftRequests().size(), 1u) << "who has sent one needs none";
    EXPECT_EQ(world.gifts->GetAllFullfillableGiftRequests()[0].CoreDetails.DisplayName, "Bert");
    world.gifts->AcceptAll();
    for (int i = 0; i < 5; i++) Answer(Status::success);  // to Anna and Bert; Bert's wish, the club's and Anna's gift
    world.RunFrame();
    ASSERT_EQ(world.gifts->GetAllReceivedGifts().size(), 1u);
    EXPECT_EQ(world.gifts->GetAllReceivedGifts()[0].Amount, 20u);
    EXPECT_TRUE(world.gifts->GetAllFullfillableGiftRequests().empty());
}

}  // namespace
