/*
 * Registers the golf event types and keeps the tally of a gifting flow. The tally is one static
 * set of counters: OnGiftActionBegin clears it, the calls in between add to it, and
 * OnGiftActionEnd fires it as gift_evt. Flows therefore must not overlap.
 */
#include "core/gameevents/GolfGameEvents.h"

#include <algorithm>
#include <limits>

// Each line defines a static object whose constructor records the type under its own spelling, so
// renaming a class also changes the name that FindType knows. None of these classes overrides
// Trigger or AfterTrigger, so hasHooks is false and a firing without listeners ends before
// Dispatch.
GAME_EVENT(GolfGameEventFunction);
GAME_EVENT(currency_transaction_evt);
GAME_EVENT(gift_evt);
GAME_EVENT(hole_evt);
GAME_EVENT(invite_friend_evt);
GAME_EVENT(item_equip_evt);
GAME_EVENT(item_upgrade_evt);
GAME_EVENT(level_up_evt);
GAME_EVENT(login_evt);
GAME_EVENT(lucky_shot_evt);
GAME_EVENT(match_end_evt);
GAME_EVENT(open_chest_evt);
GAME_EVENT(shot_evt);
GAME_EVENT(test_function);
GAME_EVENT(watch_videoads_evt);

GolfGiftActionGameEvent::Counters GolfGiftActionGameEvent::counters{};

namespace {

/// Stays at the largest number instead of turning negative.
void Add(int32_t& counter, uint32_t amount) {
    constexpr int64_t Largest = std::numeric_limits<int32_t>::max();
    // The sum is formed in 64 bits, where it can't overflow: 2147483000 plus 1000 gives
    // 2147484000, which is cut to 2147483647.
    counter = static_cast<int32_t>(std::min(Largest, counter + int64_t{amount}));
}

}  // namespace

void GolfGiftActionGameEvent::OnGiftActionBegin(int receivedGifts, int fulfillableRequests, int suggestedRequests) {
    counters = {};
    // Suggestions count towards the inbox too: 3 gifts, 2 requests and 1 suggestion give a size of
    // 6, with 1 suggestion.
    counters.StartingInboxSize = receivedGifts + fulfillableRequests + suggestedRequests;
    counters.StartingNumSuggestionsInInbox = suggestedRequests;
}

void GolfGiftActionGameEvent::OnAcceptingGift(bool isFreeGift, uint32_t amount) {
    // One call feeds a matching pair, the number of gifts and their amount: two free gifts of 50
    // give 2 and 100, and the friends' pair stays as it was.
    Add(isFreeGift ? counters.NumAcceptedFreeGifts : counters.NumAcceptedGifts, 1);
    Add(isFreeGift ? counters.AmountFreeGifts : counters.AmountFromFriends, amount);
}

void GolfGiftActionGameEvent::OnRequestingGifts(int n) {
    counters.NumRequestedGifts += n;
}
void GolfGiftActionGameEvent::OnSendingGifts(int n) {
    counters.NumSentGifts += n;
}
void GolfGiftActionGameEvent::OnAcceptingRequests(int n) {
    counters.NumAcceptedRequests += n;
}
void GolfGiftActionGameEvent::OnSendingSuggestedGifts(int n) {
    // Kept apart from NumSentGifts, which this call leaves unchanged.
    counters.NumSentSuggestedGifts += n;
}

void GolfGiftActionGameEvent::OnGiftActionEnd() {
    // The counters aren't cleared here, so Current() still shows this flow until the next one
    // begins.
    ZOGameEvents::GameEventsSystem::TriggerGameEvent<gift_evt>({{"StartingInboxSize", counters.StartingInboxSize},
                                                                {"StartingNumSuggestionsInInbox", counters.StartingNumSuggestionsInInbox},
                                                                {"NumAcceptedFreeGifts", counters.NumAcceptedFreeGifts},
                                                                {"AmountFreeGifts", counters.AmountFreeGifts},
                                                                {"NumAcceptedGifts", counters.NumAcceptedGifts},
                                                                {"AmountFromFriends", counters.AmountFromFriends},
                                                                {"NumRequestedGifts", counters.NumRequestedGifts},
                                                                {"NumSentGifts", counters.NumSentGifts},
                                                                {"NumAcceptedRequests", counters.NumAcceptedRequests},
                                                                {"NumSentSuggestedGifts", counters.NumSentSuggestedGifts}});
}
