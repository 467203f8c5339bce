#include "config/player/FriendData.h"

#include <algorithm>

#include "engine/data/Text.h"
#include "protocol/Friends.h"

FriendData::FriendData(const golf::friend_info& info)
    : CoreDetails(info.user_id, info.display_name, static_cast<float>(info.collections_multiplier)),
      StatusDetails{info.facebook_id, !info.user_id.empty(), info.challengeable, info.is_online, std::nullopt},
      Level(info.level),
      TotalWinnings(info.total_winnings),
      CountryCode(info.country_code) {
    if (info.public_room_details)
        StatusDetails.roomDetails = RoomDetails{info.public_room_details->room_pid, info.public_room_details->host_id};
}

FriendData FriendData::Clone() const {
    FriendData copy = *this;
    copy.CoreDetails = CoreDetails.Clone();
    return copy;
}

std::string FriendData::ToString() const {
    const auto word = [](bool value) { return value ? "True" : "False"; };
    return "### " + CoreDetails.Id + "\n### " + CoreDetails.DisplayName + "\n### " + StatusDetails.FacebookId +
           "\n### IsInSameDataCenter: " + word(StatusDetails.IsInSameDataCenter) +
           "\n### IsChallengable: " + word(StatusDetails.IsChallengable) + "\n### IsOnline: " + word(StatusDetails.IsOnline);
}

std::vector<CoreUserDetails> UserFriends::OnlineFriendsCoreDetails() const {
    std::vector<CoreUserDetails> details;
    for (const auto& one : onlineSubset) details.push_back(one->CoreDetails.Clone());
    return details;
}

void UserFriends::OnFriendsListReceived(const std::vector<golf::friend_info>& list) {
    allFriends.clear();
    onlineSubset.clear();
    for (const golf::friend_info& info : list) {
        allFriends.push_back(std::make_shared<FriendData>(info));
        if (info.is_online) onlineSubset.push_back(allFriends.back());
    }
    OnFriendsOnlineCountChanged.Raise(OnlineFriendsCount());
}

void UserFriends::SetOnline(const std::shared_ptr<FriendData>& one, bool online) {
    one->StatusDetails.IsOnline = online;
    if (!online)
        std::erase(onlineSubset, one);
    else if (!IsOnline(one->CoreDetails.Id))
        onlineSubset.push_back(one);
}

void UserFriends::OnFriendOnlineReceived(std::string_view userId) {
    const std::shared_ptr<FriendData> one = GetFriendData(userId);
    if (!one) return;
    SetOnline(one, true);
    one->StatusDetails.IsInSameDataCenter = one->StatusDetails.IsChallengable = true;
    OnFriendsOnlineCountChanged.Raise(OnlineFriendsCount());
}

void UserFriends::OnFriendOfflineReceived(std::string_view userId) {
    const std::shared_ptr<FriendData> one = GetFriendData(userId);
    if (!one) return;
    SetOnline(one, false);
    OnFriendsOnlineCountChanged.Raise(OnlineFriendsCount());
}

void UserFriends::OnRecentlyOnlineFriendsReceived(const std::vector<CoreUserDetails>& list) {
    for (const CoreUserDetails& details : list) {
        const std::shared_ptr<FriendData> one = GetFriendData(details.Id);
        if (!one || one->StatusDetails.IsOnline) continue;
        SetOnline(one, false);
        one->StatusDetails.roomDetails.reset();
    }
}

std::shared_ptr<FriendData> UserFriends::GetFriendData(std::string_view userId) const {
    if (userId.empty()) return nullptr;  // some friends have no account yet
    auto found = std::find_if(allFriends.begin(), allFriends.end(), [&](const auto& one) { return one->CoreDetails.Id == userId; });
    return found == allFriends.end() ? nullptr : *found;
}

bool UserFriends::IsOnline(std::string_view userId) const {
    return std::any_of(onlineSubset.begin(), onlineSubset.end(), [&](const auto& one) { return one->CoreDetails.Id == userId; });
}

std::string UserFriends::AllFriendsToString() const {
    std::string text;
    for (const auto& one : allFriends) text += one->ToString() + "\n### -----------------------------------\n";
    return text;
}

bool GiftData::IsValid() const {
    return IsFreeGift ? IsValidFreeGift() : !CoreDetails.Id.empty() && !CoreDetails.DisplayName.empty();
}
bool GiftData::IsValidFreeGift() const {
    return Amount != 0 && !CoreDetails.Id.empty() && !CoreDetails.DisplayName.empty();
}

std::string FacebookGiftObject::ToString() const {
    return Format("RequestId: {} - isRequest: {} - fromUserId: {} - fromUserName: {} - toUserId: {} - toUserName: {}", requestId,
                  isGiftRequest ? "True" : "False", fromUser.userId, fromUser.displayName, toUser.userId, toUser.displayName);
}

GiftData GiftData::CreateSuggestion(const FriendData& someone) {
    return {someone.CoreDetails.Clone(), someone.StatusDetails.FacebookId, 0, false, true};
}

GiftData GiftData::CreateFree(const golf::gifting_exchange& exchange, const std::string& displayName) {
    return {CoreUserDetails(exchange.other_party.OrDefault().user_id, displayName, 0), "", exchange.amount, true};
}

GiftData GiftData::Create(const golf::gifting_exchange& exchange) {
    const golf::gifting_exchange_party& party = exchange.other_party.OrDefault();
    return {CoreUserDetails(party.user_id, party.display_name, 0), "", exchange.amount};
}

GiftData GiftData::Create(const CoreUserDetails& coreDetails, const FacebookGiftObject& appRequest) {
    return {coreDetails.Clone(), appRequest.fromUser.userId};
}

GiftData GiftData::CreateOnNewGiftReceived(const golf::gift_action& action, const UserFriends& friends, const std::string& ownFacebookId) {
    GiftData gift = CreateOnNewGiftRequestReceived(action, friends);
    gift.FacebookId = ownFacebookId;
    return gift;
}

GiftData GiftData::CreateOnNewGiftRequestReceived(const golf::gift_action& action, const UserFriends& friends) {
    const golf::gifting_exchange_party& party = action.other_party.OrDefault();
    const std::string& id = party.user_id;
    const std::shared_ptr<FriendData> known = friends.GetFriendData(id);
    if (!known) return {CoreUserDetails(id, party.display_name, 0), "", action.amount};
    return {CoreUserDetails(id, known->CoreDetails.DisplayNameRaw, known->CoreDetails.CollectionsMultiplier),
            known->StatusDetails.FacebookId, action.amount};
}

void GiftData::UpdateWithAppRequestData(const FacebookGiftObject& appRequest) {
    FacebookId = appRequest.fromUser.userId;
    if (CoreDetails.DisplayNameRaw.empty() && !appRequest.fromUser.displayName.empty())
        CoreDetails = CoreUserDetails(CoreDetails.Id, appRequest.fromUser.displayName, CoreDetails.CollectionsMultiplier);
}

void GiftData::UpdateWithFriendData(const FriendData& someone) {
    if (!someone.StatusDetails.FacebookId.empty()) FacebookId = someone.StatusDetails.FacebookId;
    if (!someone.CoreDetails.DisplayNameRaw.empty())
        CoreDetails = CoreUserDetails(CoreDetails.Id, someone.CoreDetails.DisplayNameRaw, someone.CoreDetails.CollectionsMultiplier);
}
