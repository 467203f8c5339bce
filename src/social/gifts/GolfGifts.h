#pragma once

#include <memory>
#include <string>
#include <vector>

#include "config/player/Earning.h"
#include "config/player/FriendData.h"
#include "core/scene/Manager.h"
#include "menu/doors/Gifts.h"
#include "net/Question.h"
#include "protocol/Friends.h"
#include "social/gifts/GiftCooldowns.h"
#include "social/gifts/GiftSuggestions.h"

namespace golf {
struct session_state;
}

/// Coins that friends give each other: the player's inbox, and whom something may be sent to today.
class GolfGifts final : public Manager<GolfGifts>, public IGifts {
public:
    enum class Flow { AcceptGift, AcceptGiftAndReturn, AcceptGiftRequest, AcceptGiftRequestSuggestion, SendGifts, RequestGifts, AcceptAll };

    /// What came of a flow.
    struct Outcome {
        Flow flow;
        bool success = false;             // the server agreed to all of it
        std::shared_ptr<Earning> earned;  // by the accepted gifts. Whoever lets the coins fly keeps it; else they count at once
    };

    // The inbox
    /// Those of the house first. One for each friend: the next one shows when it has been accepted.
    std::vector<GiftData> GetAllReceivedGifts() const;
    std::vector<GiftData> GetAllFullfillableGiftRequests() const;
    std::vector<GiftData> GetAllFullfillableGiftSuggestedRequests() const { return suggestions->GetAllFullfillable(); }
    int CountWaiting() const override;

    bool CanSendGiftToUser(const std::string& userId) const { return giftsCooldown->HasElapsed(userId); }
    bool CanSendGiftRequestToUser(const std::string& userId) const { return requestsCooldown->HasElapsed(userId); }

    // One flow at a time. It keeps the player's touches off until it ends, which it does in any case. Unknown ids start nothing.
    void AcceptGift(const std::string& senderId);
    void AcceptGiftAndReturn(const std::string& senderId);
    void AcceptGiftRequest(const std::string& senderId);
    void AcceptGiftRequestSuggestion(const std::string& friendId);
    void SendGifts(const std::vector<std::string>& friendIds);
    void RequestGifts(const std::vector<std::string>& friendIds);
    /// Accepts and returns every gift, and fulfils every request.
    void AcceptAll();
    bool IsBusy() const { return running.IsRunning(); }

    Event<const Outcome&> OnGiftFlowEnd;

    // A session
    void OnSessionStateReceived(const golf::session_state& state, bool isOtherUser);
    /// Names of friends are known now.
    void OnFriendsListReceived();
    /// A friend has sent, or asks for, something right now.
    void OnNewGiftReceived(const golf::gift_action& action);

    void OnWake() override;

private:
    /// One request to the server.
    struct Deed {
        golf::gift_action_type type;
        GiftData gift;
    };
    using Deeds = std::vector<Deed>;
    struct Progress;

    static Deed ToFriend(golf::gift_action_type type, const std::string& userId);
    void Run(Flow flow, Deeds deeds);
    Routine Carry(Flow flow, Deeds deeds);
    Question Ask(const Deed& deed, const std::shared_ptr<Progress>& progress);
    void Take(const Deed& deed, Progress& progress, golf::gift_action_result::status_type status);
    void TakeCoins(const GiftData& gift, Progress& progress);
    void End(const Progress& progress, bool success);

    const GiftData* GetGiftSentByUser(const std::string& senderId) const;
    const GiftData* GetGiftRequestedByUser(const std::string& senderId) const;
    void Forget(std::vector<GiftData>& among, const GiftData& gift);
    void RefreshUi() { OnUiRefreshRequested.Raise(); }

    std::vector<GiftData> freeGifts, gifts, requests;  // also those whose sender has no name yet
    std::shared_ptr<GiftCooldowns> giftsCooldown, requestsCooldown;
    std::shared_ptr<GiftSuggestions> suggestions;
    RoutineHandle running;
};
