#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/player/CoreUserDetails.h"
#include "engine/objects/Event.h"

namespace golf {
struct friend_info;
struct gift_action;
struct gifting_exchange;
}  // namespace golf

/// A challenge room that friends may enter.
struct RoomDetails {
    std::string RoomId, HostId;
};

struct FriendStatusDetails {
    std::string FacebookId;
    bool IsInSameDataCenter = false;  // has an account of this game
    bool IsChallengable = false, IsOnline = false;
    std::optional<RoomDetails> roomDetails;
};

/// One friend of the player.
struct FriendData {
    CoreUserDetails CoreDetails;
    FriendStatusDetails StatusDetails;
    int Level = 0;
    uint64_t TotalWinnings = 0;
    std::string CountryCode;

    FriendData() = default;
    explicit FriendData(const golf::friend_info& info);
    FriendData Clone() const;
    std::string ToString() const;
};

/// A row of a list of friends.
struct UIFriendData {
    std::shared_ptr<FriendData> friendData;
    bool isFbSpamInvite = false, isInvitableFriend = false;

    bool IsChallengableFriend() const {
        return !isFbSpamInvite && !isInvitableFriend && friendData && friendData->StatusDetails.IsChallengable;
    }
};

/// The player's friends. Whoever holds one of them sees changes of its presence.
class UserFriends {
public:
    using Friends = std::vector<std::shared_ptr<FriendData>>;

    /// How many are online, after it may have changed.
    Event<int> OnFriendsOnlineCountChanged;

    const Friends& AllFriends() const { return allFriends; }
    const Friends& OnlineFriends() const { return onlineSubset; }
    std::vector<CoreUserDetails> OnlineFriendsCoreDetails() const;
    bool IsAnyOnline() const { return !onlineSubset.empty(); }
    int OnlineFriendsCount() const { return static_cast<int>(onlineSubset.size()); }

    void OnFriendsListReceived(const std::vector<golf::friend_info>& list);
    void OnFriendOnlineReceived(std::string_view userId);
    void OnFriendOfflineReceived(std::string_view userId);
    /// Those who were here while the player was away: they left their rooms.
    void OnRecentlyOnlineFriendsReceived(const std::vector<CoreUserDetails>& list);

    /// Null when nobody has this id.
    std::shared_ptr<FriendData> GetFriendData(std::string_view userId) const;
    bool IsFriend(std::string_view userId) const { return GetFriendData(userId) != nullptr; }
    bool IsOnline(std::string_view userId) const;
    std::string AllFriendsToString() const;

private:
    void SetOnline(const std::shared_ptr<FriendData>& one, bool online);

    Friends allFriends, onlineSubset;
};

/// A gift that came through the social network, or somebody's wish for one.
struct FacebookGiftObject {
    struct User {
        std::string userId, displayName;  // empty for who doesn't show himself
    };
    std::string requestId;
    bool isGiftRequest = false;  // a wish
    User fromUser, toUser;
    std::int64_t createdTime = 0;  // Unix seconds; 0 for unknown

    std::string ToString() const;
};

/// A gift, a request for one, or a suggestion to send one.
struct GiftData {
    CoreUserDetails CoreDetails;  // the other one
    std::string FacebookId;
    uint32_t Amount = 0;  // coins
    bool IsFreeGift = false, IsSuggestedGift = false;

    bool IsValid() const;
    bool IsValidFreeGift() const;

    static GiftData CreateSuggestion(const FriendData& someone);
    static GiftData CreateFree(const golf::gifting_exchange& exchange, const std::string& displayName);
    static GiftData Create(const golf::gifting_exchange& exchange);
    static GiftData Create(const CoreUserDetails& coreDetails, const FacebookGiftObject& appRequest);
    /// Friends keep the name and multiplier that are known of them.
    static GiftData CreateOnNewGiftReceived(const golf::gift_action& action, const UserFriends& friends, const std::string& ownFacebookId);
    static GiftData CreateOnNewGiftRequestReceived(const golf::gift_action& action, const UserFriends& friends);

    void UpdateWithAppRequestData(const FacebookGiftObject& appRequest);
    void UpdateWithFriendData(const FriendData& someone);
};
