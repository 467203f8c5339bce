#include "social/friends/UIFriendNotice.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "core/time/TimeManager.h"
#include "social/friends/FriendsRemoteNotifications.h"
#include "ui/GameSounds.h"

REGISTER(UIFriendNotice, GolfNotification::Notification) {
    FIELDS(Anim, TfUserName);
    METHODS(Signal_OnDismissRelease);
}

void UIFriendNotice::OnShow(const GolfNotification::Notice& notice) {
    Notification::OnShow(notice);
    timeout = ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue("challengePopupDisappear", 2);
    isActionTaken = false;
    const bool isFilled = Fill();
    FriendsRemoteNotifications::InvalidateData();
    if (!isFilled) return OnHide();
    GameSounds::Play("notice_in");
    Anim->Restart("FriendChallengeNotice@Show");
    Start(Live());
}

void UIFriendNotice::OnChangeTimeOut(float seconds) {
    Notification::OnChangeTimeOut(seconds);
    timeout = seconds;
}

Routine UIFriendNotice::Live() {
    constexpr float slidesOut = 0.6f;
    const double shownAt = TimeManager::time();
    while (!isActionTaken && !MustExit() && TimeManager::time() - shownAt <= timeout) co_await NextFrame();
    if (TakeAction()) MustExit() ? OnMustExit() : OnTimedOut();
    Anim->Restart("FriendChallengeNotice@Hide");
    co_await Seconds(slidesOut);
    OnHide();
}

void UIFriendNotice::Signal_OnDismissRelease() {
    if (!TakeAction()) return;
    GameSounds::Play("click");
    OnDismissed();
}
