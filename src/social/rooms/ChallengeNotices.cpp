#include "social/rooms/ChallengeNotices.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "core/platform/PluginsUtils.h"
#include "core/text/Translation.h"
#include "menu/UserPicture.h"
#include "net/GameStatus.h"
#include "social/friends/FriendsManager.h"
#include "social/friends/FriendsRemoteNotifications.h"
#include "ui/GameSounds.h"

using GolfNotification::NotificationsManager;
using GolfNotification::NotificationType;

REGISTER(UIFriendChallengeNotice, UIFriendNotice) {
    FIELDS(btDecline, btLater);
    METHODS(Signal_OnAcceptRelease);
}
REGISTER(UIChallengeMatchStartingNotice, UIFriendNotice) {
    FIELDS(TfTimer, IsNotHostGo);
    METHODS(Signal_OnMinimizeRelease, Signal_OnMaximizeRelease);
}

static bool IsInMatch() {
    return !GameStatus::Instance()->IsOffgame();
}

// The invitation

bool UIFriendChallengeNotice::Fill() {
    invite = std::static_pointer_cast<FriendChallengeNotifData>(notificationData);
    const std::shared_ptr<FriendData> sender = FriendsManager::Instance()->GetFriend(invite->InviteData.SenderId);
    if (!sender) {
        ChallengesNotifications::Instance()->AddNextFriendChallengeActivityToNotificationsToShow();
        return false;
    }
    ChallengesNotifications::Instance()->Shown = invite;
    constexpr float slidingIn = 0.5f;  // seconds, in which nobody can read
    timeout = IsInMatch() ? ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue("challengePopupDisappear", 4) + slidingIn
                          : std::numeric_limits<float>::max();
    if (!invite->WasPostponedWheneverIsPossible) invite->InviteWhileYouWereAway = IsInviteWhileYouWereAway(*sender);
    TfUserName->SetText(Description(*sender));
    btDecline->SetActive(!IsInMatch());
    btLater->SetActive(IsInMatch());
    ShowFace(Object(), sender->CoreDetails);
    return true;
}

/// He is somewhere else by now, or nobody can say how long ago it was.
bool UIFriendChallengeNotice::IsInviteWhileYouWereAway(const FriendData& sender) const {
    const FriendStatusDetails& status = sender.StatusDetails;
    const bool isInRoom = status.roomDetails && status.roomDetails->RoomId == invite->InviteData.RoomId;
    const FriendsRemoteNotifications& message = FriendsRemoteNotifications::Last();
    const bool isCalled =
        message.HasOpenedAppFor(FriendsRemoteNotifications::Type::FriendJoined) && message.SenderUserId == sender.CoreDetails.Id;
    return !isCalled && !isInRoom && (status.IsOnline || !invite->IsFriendActivityChallenge);
}

std::string UIFriendChallengeNotice::Description(const FriendData& sender) const {
    const auto text = [&](const char* key) { return Translation::Text(key, {{"$n", sender.CoreDetails.DisplayName}}); };
    if (invite->InviteWhileYouWereAway) return text("friends_challenge_away");
    constexpr const char* byType[] = {"friends_challenge_room_invite", "friends_invite_to_join_room", "friends_joined_room"};
    const std::string request = text(byType[invite->InviteData.InviteType]);
    return FriendsChallenges::Instance()->HasRoom() ? request + "\n" + Translation::Text("friends_challenge_room_invite_leave") : request;
}

/// The player may enter or leave a room while it waits for his answer.
void UIFriendChallengeNotice::OnFrame() {
    const std::shared_ptr<FriendData> sender = FriendsManager::Instance()->GetFriend(invite->InviteData.SenderId);
    if (sender && !IsInvalid()) TfUserName->SetText(Description(*sender));
}

bool UIFriendChallengeNotice::IsInvalid() const {
    const RoomInviteData& data = invite->InviteData;
    const FriendsChallenges& rooms = *FriendsChallenges::Instance();
    if (rooms.RoomId() == data.RoomId || rooms.HasJoined(data.SenderId)) return true;
    const std::shared_ptr<FriendData> sender = FriendsManager::Instance()->GetFriend(data.SenderId);
    const bool hasMoved = sender && sender->StatusDetails.roomDetails && sender->StatusDetails.roomDetails->RoomId != data.RoomId;
    return hasMoved && !invite->IsFriendActivityChallenge;
}

static bool AreInvitationsPaused() {
    return NotificationsManager::Instance()->IsPaused(NotificationType::FriendChallange);
}

bool UIFriendChallengeNotice::MustExit() const {
    return IsInvalid() || AreInvitationsPaused() || !ChallengesNotifications::CanShowToast();
}

void UIFriendChallengeNotice::OnMustExit() {
    if (IsInMatch()) return Postpone();
    if (!IsInvalid() && AreInvitationsPaused()) {
        invite->WasPostponedWheneverIsPossible = true;
        NotificationsManager::Instance()->InsertAtTop(invite);
    } else {
        Answer(false);
    }
    ShowNext(true);
}

void UIFriendChallengeNotice::Signal_OnAcceptRelease() {
    if (!TakeAction()) return;
    GameSounds::Play("click");
    Answered.Raise(*invite, RoomInviteNotificationInteraction::Accepted);
    Answer(true);
    ShowNext(false);
}

void UIFriendChallengeNotice::OnTimedOut() {
    Answered.Raise(*invite, RoomInviteNotificationInteraction::TimedOut);
    Postpone();
}

void UIFriendChallengeNotice::OnDismissed() {
    Answered.Raise(*invite, IsInMatch() ? RoomInviteNotificationInteraction::Later : RoomInviteNotificationInteraction::Declined);
    if (IsInMatch()) return Postpone();
    Answer(false);
    ShowNext(true);
}

void UIFriendChallengeNotice::Answer(bool accept) {
    if (!IsInvalid()) FriendsChallenges::Instance()->RespondToRoomInvite(invite->InviteData, accept, 1);
}

void UIFriendChallengeNotice::Postpone() {
    if (!IsInvalid()) ChallengesNotifications::Instance()->OnPostponedAfterMatch(invite);
    ShowNext(true);
}

void UIFriendChallengeNotice::ShowNext(bool withNextOfActivity) {
    ChallengesNotifications& challenges = *ChallengesNotifications::Instance();
    challenges.Shown = nullptr;
    if (invite->IsFriendActivityChallenge && withNextOfActivity)
        challenges.AddNextFriendChallengeActivityToNotificationsToShow();
    else
        challenges.ClearFriendChallengesActivity();
}

// The countdown

/// Of the device's own clock, which runs on while the game is paused.
static float SecondsLeft() {
    return static_cast<float>(FriendsChallenges::Instance()->GetMatchRequestTimeOut() - PluginsUtils::GetNativeRealtimeSinceStartup());
}

bool UIChallengeMatchStartingNotice::Fill() {
    const auto& data = static_cast<const FriendChallengeMatchStartNotifData&>(*notificationData);
    FriendsChallenges& rooms = *FriendsChallenges::Instance();
    roomId = data.RoomId;
    isSmall = false;
    if (MustExit()) return false;
    rooms.OnStartMatchAborted.Once(this, &UIChallengeMatchStartingNotice::OnAborted);
    for (const Ref<SceneObject>& object : IsNotHostGo) object->SetActive(!rooms.PlayerIsHost());
    const CoreUserDetails* host = FriendsManager::DetailsOf(data.SenderId);
    ShowFace(Object(), host ? *host : CoreUserDetails());
    ShowCountdown();
    return true;
}

void UIChallengeMatchStartingNotice::ShowCountdown() {
    timeout = std::numeric_limits<float>::max();
    const std::string seconds = std::to_string(std::lround(std::clamp(SecondsLeft(), 0.0f, 100.0f)));
    const bool isRush = FriendsChallenges::Instance()->GetCurrentTierInfo().gameMode == GameplayTypes::rush;
    TfTimer->SetText(seconds);
    TfUserName->SetText(Translation::Text(isRush ? "rush_friends_challenge_start_countdown" : "standard_friends_challenge_start_countdown",
                                          {{"$", seconds}}));
}

void UIChallengeMatchStartingNotice::OnFrame() {
    if (FriendsChallenges::Instance()->GetMatchRequestTimeOut() < 0) return;  // answered
    if (SecondsLeft() > 0)
        ShowCountdown();
    else
        OnChangeTimeOut(0);
}

bool UIChallengeMatchStartingNotice::MustExit() const {
    return FriendsChallenges::Instance()->RoomId() != roomId;
}

void UIChallengeMatchStartingNotice::OnTimedOut() {
    FriendsChallenges::Instance()->RespondToRoomMatchStart(true);
}

void UIChallengeMatchStartingNotice::OnDismissed() {
    FriendsChallenges::Instance()->RespondToRoomMatchStart(false);
}

/// The server knows that nobody plays, and wants no answer.
void UIChallengeMatchStartingNotice::OnAborted(bool) {
    TakeAction();
}

void UIChallengeMatchStartingNotice::OnHide() {
    FriendsChallenges::Instance()->OnStartMatchAborted.RemoveAll(this);
    UIFriendNotice::OnHide();
}

bool UIChallengeMatchStartingNotice::TakesBackKey() const {
    return UIFriendNotice::TakesBackKey() && !isSmall && !FriendsChallenges::Instance()->PlayerIsHost();
}

void UIChallengeMatchStartingNotice::Resize(bool makeSmall) {
    if (Anim->IsPlaying()) return;
    isSmall = makeSmall;
    Anim->Restart(makeSmall ? "ChallengeMatchStartNotice@Minimize" : "ChallengeMatchStartNotice@Maximize");
    GameSounds::Play("click");
}
