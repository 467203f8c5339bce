#pragma once

#include <cstdint>

#include "core/gameevents/GameEventsSystem.h"

/// The events of the golf game. They carry no behaviour: missions name them and read the data of their firings.
/// Flags are 1 or 0, enumeration values read as their names.
class GolfGameEventFunction : public ZOGameEvents::GameEventFunction {};

/// A balance changed: spending, isHardCurrency, amount, newAmount.
class currency_transaction_evt final : public GolfGameEventFunction {};
/// A gifting flow ended: the counters of GolfGiftActionGameEvent.
class gift_evt final : public GolfGameEventFunction {};
/// The player's ball dropped into a hole: firstInHole, shotDist, par, shots, tierEnv, env, terrain, bankShot.
class hole_evt final : public GolfGameEventFunction {};
/// Friends were invited: friendsCount.
class invite_friend_evt final : public GolfGameEventFunction {};
/// An item or a club was equipped: itemId, isClub, isSkin, isHoleFx, isTrailFx, isNew, rarity.
class item_equip_evt final : public GolfGameEventFunction {};
/// A club was upgraded: itemId, isClub, rarity, level, maxed.
class item_upgrade_evt final : public GolfGameEventFunction {};
/// The player levelled up: step, level.
class level_up_evt final : public GolfGameEventFunction {};
/// The player signed in: guest, fb, apple.
class login_evt final : public GolfGameEventFunction {};
/// A lucky shot got its prize: isGold, areaIndex (-1 for none), inHole.
class lucky_shot_evt final : public GolfGameEventFunction {};
/// A match ended: tierId, tierEnv, env, rankPos, winnings, withShootout, isFriendChallenge, skinId, skinRarity, holeFxId, holeFxRarity,
/// trailFxId, trailFxRarity, clubId, clubRarity.
class match_end_evt final : public GolfGameEventFunction {};
/// A box was opened: isTimedBox, category.
class open_chest_evt final : public GolfGameEventFunction {};
/// The player took a shot: terrain.
class shot_evt final : public GolfGameEventFunction {};
/// Known to missions, never fired.
class test_function final : public GolfGameEventFunction {};
/// A rewarded video was watched: progressiveReward, extraCard.
class watch_videoads_evt final : public GolfGameEventFunction {};

/// Counts what happens in one gifting flow, for gift_evt.
class GolfGiftActionGameEvent {
public:
    /// The sizes of the player's inbox when the flow begins; everything else starts at 0.
    static void OnGiftActionBegin(int receivedGifts, int fulfillableRequests, int suggestedRequests);
    static void OnAcceptingGift(bool isFreeGift, uint32_t amount);
    static void OnRequestingGifts(int n);
    static void OnSendingGifts(int n);
    static void OnAcceptingRequests(int n);
    static void OnSendingSuggestedGifts(int n);
    /// Fires gift_evt.
    static void OnGiftActionEnd();

    struct Counters {
        int32_t StartingInboxSize = 0, StartingNumSuggestionsInInbox = 0, NumAcceptedFreeGifts = 0, AmountFreeGifts = 0,
                NumAcceptedGifts = 0, AmountFromFriends = 0, NumRequestedGifts = 0, NumSentGifts = 0, NumAcceptedRequests = 0,
                NumSentSuggestedGifts = 0;
    };
    /// Of the flow that runs, or ran last.
    static const Counters& Current() { return counters; }

private:
    static Counters counters;
};
