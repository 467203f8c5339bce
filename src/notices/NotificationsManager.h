#pragma once

#include <functional>
#include <memory>
#include <set>
#include <vector>

#include "engine/data/Enumeration.h"
#include "menu/doors/Notices.h"
#include "ui/screens/UIObject.h"

namespace GolfNotification {

enum class NotificationType {
    Achievement,
    FriendChallange,
    FriendOnline,
    ChallangeSent,
    ChallengeMatchStart,
    ChallengeHostChanged,
    MissionProgress,
    PiggyBankProgress
};
VALUE_NAMES(NotificationType, Achievement, FriendChallange, FriendOnline, ChallangeSent, ChallengeMatchStart, ChallengeHostChanged,
            MissionProgress, PiggyBankProgress)

/// Something that the player should hear of. Each feature derives its own, with what its view needs to know.
class NotificationData {
public:
    NotificationData(NotificationType type, int priority, float timeout = 0) : Type(type), Priority(priority), Timeout(timeout) {}
    virtual ~NotificationData() = default;

    const NotificationType Type;
    const int Priority;  // the larger comes first; above 4 it takes the place of one of 4 or less
    float Timeout;       // seconds; -1 for none

    /// Dropped instead of shown when its turn comes.
    virtual bool IsObsolete() const { return false; }
};
using Notice = std::shared_ptr<NotificationData>;

/// Shows all notices of one type. Stands in the queue's layout, which switches it on; ends the notice by calling OnHide once it is out of
/// sight.
class Notification : public Component {
public:
    NotificationType notificationType = NotificationType::Achievement;

    virtual void OnShow(const Notice& notice) { notificationData = notice; }
    virtual void OnHide();
    /// 0: it should go.
    virtual void OnChangeTimeOut(float seconds) { notificationData->Timeout = seconds; }
    /// The player can answer it with the back key, too.
    virtual bool TakesBackKey() const { return false; }
    virtual void OnBackButton() {}

protected:
    Notice notificationData;
};

/// Notices slide in over the game one at a time, the most important first.
class NotificationsManager final : public UISharedObject, public INotices {
public:
    static NotificationsManager* Instance();

    void EnqueueNotification(Notice notice);
    /// The next one, whatever its priority; shown when there is a reason to look for the next.
    void InsertAtTop(Notice notice) { pending.push_back(std::move(notice)); }
    void RemoveNotification(const Notice& notice);
    void RemoveNotificationsOfType(NotificationType type);
    /// Of those that wait.
    void RemoveWaiting(const std::function<bool(const NotificationData&)>& isUnwanted);

    // Notices of a paused type wait. One that shows stays.
    void Pause(NotificationType type) { paused.insert(type); }
    void Unpause(NotificationType type);
    void UnpauseAll();
    bool IsPaused(NotificationType type) const { return paused.contains(type); }
    void SetPaused(Kind kind, bool isPaused) override;

    Notice CurrentNotification() const { return current; }
    bool IsShowingNotificationOfType(NotificationType type) const { return current && current->Type == type; }
    /// For views.
    void OnNotificationEnd(const Notice& notice);

    void OnWake() override;
    /// What lies over the notice comes first.
    bool OwnsBackKey() const override;
    void OnBackButton() override { ViewOf(current->Type)->OnBackButton(); }

private:
    Notification* ViewOf(NotificationType type) const;
    void ShowNextNotification();

    std::vector<Notice> pending;  // what comes next stands last
    Notice current;
    std::set<NotificationType> paused;
};

}  // namespace GolfNotification
