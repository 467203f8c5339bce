#include "notices/NotificationsManager.h"

#include <algorithm>

#include "ui/popups/ShopParticles.h"
#include "ui/screens/UIManager.h"

using namespace GolfNotification;

REGISTER(Notification) {
    FIELDS(notificationType);
}
REGISTER(NotificationsManager, UISharedObject) {}

namespace GolfNotification {

static bool IsShopOpen() {
    return UIManager::Instance->FindShown("UIShopPage") || UIManager::Instance->FindShown("UIShopPopup");
}

void Notification::OnHide() {
    NotificationsManager::Instance()->OnNotificationEnd(notificationData);
}

NotificationsManager* NotificationsManager::Instance() {
    return UIManager::Instance ? UIManager::Instance->Get<NotificationsManager>() : nullptr;
}

void NotificationsManager::OnWake() {
    UISharedObject::OnWake();
    ServeRoomsBelow<INotices>(this);
    for (Notification* view : Object().GetAllInChildren<Notification>(true)) view->Object().SetActive(false);
}

Notification* NotificationsManager::ViewOf(NotificationType type) const {
    for (Notification* view : Object().GetAllInChildren<Notification>(true))
        if (view->notificationType == type) return view;
    return nullptr;
}

bool NotificationsManager::OwnsBackKey() const {
    const UIPopup* popup = UIManager::Instance->Popups().CurrentPopup();
    return current && ViewOf(current->Type)->TakesBackKey() && (!popup || popup->Offset < Offset);
}

// The queue

void NotificationsManager::EnqueueNotification(Notice notice) {
    constexpr int urgent = 5;
    const bool takesPlace = notice->Priority >= urgent && !IsPaused(notice->Type) && current && current->Priority < urgent;
    pending.insert(std::ranges::find_if(pending, [&](const Notice& other) { return other->Priority >= notice->Priority; }),
                   std::move(notice));
    if (takesPlace)
        ViewOf(current->Type)->OnHide();
    else if (!current)
        ShowNextNotification();
}

void NotificationsManager::RemoveNotification(const Notice& notice) {
    std::erase(pending, notice);
    if (notice == current && current) ViewOf(current->Type)->OnHide();
}

void NotificationsManager::RemoveNotificationsOfType(NotificationType type) {
    RemoveWaiting([type](const NotificationData& notice) { return notice.Type == type; });
    if (IsShowingNotificationOfType(type)) ViewOf(type)->OnChangeTimeOut(0);
}

void NotificationsManager::RemoveWaiting(const std::function<bool(const NotificationData&)>& isUnwanted) {
    std::erase_if(pending, [&](const Notice& notice) { return isUnwanted(*notice); });
}

void NotificationsManager::ShowNextNotification() {
    RemoveWaiting([this](const NotificationData& notice) { return notice.IsObsolete() || !ViewOf(notice.Type); });
    const auto next = std::find_if(pending.rbegin(), pending.rend(), [this](const Notice& notice) { return !IsPaused(notice->Type); });
    if (next == pending.rend()) return;
    current = *next;
    pending.erase(std::next(next).base());

    if (IsShopOpen()) ShopParticles::Stop();
    UIManager::Instance->Show(*this);
    const bool isOverPopups = current->Type == NotificationType::MissionProgress || current->Type == NotificationType::PiggyBankProgress;
    Offset = isOverPopups ? OffsetType::SpecialNotice : OffsetType::Shared;
    UIManager::Instance->ForceSortActiveObjects();
    Notification& view = *ViewOf(current->Type);
    view.Object().SetActive(true);
    view.OnShow(current);
}

void NotificationsManager::OnNotificationEnd(const Notice& notice) {
    if (notice != current || !current) return;  // it had ended before
    ViewOf(current->Type)->Object().SetActive(false);
    if (IsShopOpen()) ShopParticles::Play();
    current = nullptr;
    ShowNextNotification();
}

// Pauses

void NotificationsManager::Unpause(NotificationType type) {
    paused.erase(type);
    if (!current) ShowNextNotification();
}

void NotificationsManager::UnpauseAll() {
    paused.clear();
    if (!current) ShowNextNotification();
}

void NotificationsManager::SetPaused(Kind kind, bool isPaused) {
    const NotificationType type = kind == Kind::FriendOnline      ? NotificationType::FriendOnline
                                  : kind == Kind::FriendChallenge ? NotificationType::FriendChallange
                                                                  : NotificationType::MissionProgress;
    isPaused ? Pause(type) : Unpause(type);
}

}  // namespace GolfNotification
