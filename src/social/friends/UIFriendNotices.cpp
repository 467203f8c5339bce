#include "social/friends/UIFriendNotices.h"

#include "core/text/Translation.h"
#include "engine/time/Clocks.h"
#include "menu/UserPicture.h"
#include "social/friends/FriendNotices.h"
#include "social/friends/FriendsManager.h"
#include "social/rooms/FriendsChallenges.h"
#include "ui/popups/UIFeedbackPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(UIFriendOnlineNotice, UIFriendNotice) {
    FIELDS(btChallenge, atHome, elsewhere);
    METHODS(Signal_OnChallengeRelease);
}
REGISTER(UIFriendChallengeHostChangedNotice, UIFriendNotice) {}
REGISTER(UIChallengeSentNotice, UIFriendNotice) {}

// A friend is here

const FriendOnlineNotifData& UIFriendOnlineNotice::Data() const {
    return static_cast<const FriendOnlineNotifData&>(*notificationData);
}

bool UIFriendOnlineNotice::Fill() {
    const std::shared_ptr<FriendData> someone = FriendsManager::Instance()->GetFriend(Data().UserId);
    if (!someone) return false;
    TfUserName->SetText(Sentence(*someone));
    ShowFace(Object(), someone->CoreDetails);
    btChallenge->Object().SetActive(MayChallenge(*someone));
    TakePlace();
    return true;
}

void UIFriendOnlineNotice::TakePlace() {
    RectPlace::Of(Object()).SetAnchoredPosition(UIManager::Instance->FindShown("UIMain") ? atHome : elsewhere);
}

/// Guests of a room, and who has a full one of his own, ask nobody in from here.
bool UIFriendOnlineNotice::MayChallenge(const FriendData& someone) {
    const FriendsChallenges& rooms = *FriendsChallenges::Instance();
    const bool isFull = rooms.RoomIsPrivate() && rooms.RoomSeats().size() >= FriendsChallenges::NUM_SEATS_PER_ROOM;
    return !rooms.HasRoom() || (rooms.PlayerIsHost() && !isFull && !rooms.IsUserInRoom(someone.CoreDetails.Id));
}

std::string UIFriendOnlineNotice::Sentence(const FriendData& someone) const {
    const std::string& name = someone.CoreDetails.DisplayName;
    const int online = FriendsManager::Instance()->Friends().OnlineFriendsCount();
    if (Data().IsMultipleFriendsEnabled && online > 2)
        return Translation::Text("multiple_friends_online_plural", {{"$n", name}, {"$", std::to_string(online - 1)}});
    if (Data().IsMultipleFriendsEnabled && online == 2) return Translation::Text("multiple_friends_online_singular", {{"$n", name}});
    return someone.StatusDetails.IsOnline ? name + " " + Translation::Text("friend_online_notice_descr")
                                          : Translation::Text("friend_recently_online_notice_descr", {{"$", name}});
}

bool UIFriendOnlineNotice::MustExit() const {
    return !FriendsNotifications::CanShowToast();
}

void UIFriendOnlineNotice::Report(FriendStatusNotificationInteraction interaction) const {
    Interacted.Raise(interaction, Data().IsComingFromRemoteNotification);
}

void UIFriendOnlineNotice::Signal_OnChallengeRelease() {
    if (!TakeAction()) return;
    const std::shared_ptr<FriendData> someone = FriendsManager::Instance()->GetFriend(Data().UserId);
    if (!someone) return;
    if (!someone->StatusDetails.IsChallengable) {
        UIManager::Instance->Get<UIFeedbackPopup>()->Setup("friend_not_challengeable_title", "friend_not_challengeable_descr",
                                                           "menu_continue", {}, true);
        UIManager::Instance->Show<UIFeedbackPopup>();
        return;
    }
    Report(FriendStatusNotificationInteraction::Clicked);
    std::vector<std::string> challenged;
    if (Data().IsMultipleFriendsEnabled)
        for (const CoreUserDetails& online : FriendsManager::Instance()->Friends().OnlineFriendsCoreDetails())
            challenged.push_back(online.Id);
    if (challenged.size() < 2) challenged = {Data().UserId};
    FriendsChallenges::Instance()->ChallengeFriendsOnline(challenged);
}

// Rooms

bool UIFriendChallengeHostChangedNotice::Fill() {
    const FriendsChallenges& rooms = *FriendsChallenges::Instance();
    if (!rooms.HasRoom()) return false;
    const auto& news = static_cast<const SomebodyLeftNotifData&>(*notificationData);
    const CoreUserDetails* gone = FriendsManager::DetailsOf(news.UserId);
    const CoreUserDetails* host = FriendsManager::DetailsOf(rooms.RoomHostId());
    if (!gone) return false;
    TfUserName->SetText(Translation::Text(news.TextKey, {{"$n1", gone->DisplayName}, {"$n2", host ? host->DisplayName : ""}}));
    ShowFace(Object(), *gone);
    return true;
}

/// Who invites others meanwhile reads it afterwards: it lies behind that popup.
void UIFriendChallengeHostChangedNotice::OnFrame() {
    if (!UIManager::Instance->Popups().GetAllActiveObjects().empty()) timeout += FrameTime::Delta();
}

bool UIFriendChallengeHostChangedNotice::MustExit() const {
    return UIManager::Instance->FindShown("UIRewardPage") != nullptr;
}

bool UIChallengeSentNotice::Fill() {
    const std::shared_ptr<FriendData> someone =
        FriendsManager::Instance()->GetFriend(static_cast<const ChallengeSentNotifData&>(*notificationData).UserId);
    if (!someone) return false;
    timeout *= 0.5f;
    TfUserName->SetText(Translation::Text("challenge_sent_notice", {{"$", someone->CoreDetails.DisplayName}}));
    ShowFace(Object(), someone->CoreDetails);
    return true;
}
