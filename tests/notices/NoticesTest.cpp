#include "menu/doors/Notices.h"
#include "notices/NotificationsManager.h"
#include "ui/UiWorld.h"

using namespace GolfNotification;

/// Notes what it shows, until the test ends it.
class TestNotice final : public Notification {
public:
    void OnShow(const Notice& notice) override {
        Notification::OnShow(notice);
        shown += std::to_string(notice->Priority);
    }
    void OnChangeTimeOut(float) override { OnHide(); }
    static inline std::string shown;
};
REGISTER(TestNotice, Notification) {}

TEST(Notices, ComeOneAtATime) {
    using enum NotificationType;
    UiWorld world;
    world.AddLayout("NotificationsManager", R"(
        <place type="NotificationsManager">
          <place><TestNotice notificationType="FriendOnline"/></place>
          <place><TestNotice notificationType="FriendChallange"/></place>
        </place>)");
    NotificationsManager& queue = *NotificationsManager::Instance();
    const auto add = [&](NotificationType type, int priority) {
        queue.EnqueueNotification(std::make_shared<NotificationData>(type, priority));
    };
    const auto end = [&] { queue.RemoveNotification(queue.CurrentNotification()); };
    TestNotice::shown.clear();

    add(Achievement, 9);  // nobody shows those
    add(FriendOnline, 0);
    add(FriendOnline, 1);
    add(FriendOnline, 2);
    EXPECT_EQ(TestNotice::shown, "0");
    add(FriendChallange, 8);
    EXPECT_EQ(TestNotice::shown, "08") << "that one can't wait";
    end();
    EXPECT_EQ(TestNotice::shown, "082");

    INotices::SetFriendsPaused(true);
    end();
    add(FriendChallange, 7);
    EXPECT_EQ(TestNotice::shown, "082") << "not now";
    queue.RemoveWaiting([](const NotificationData& notice) { return notice.Priority == 7; });
    INotices::SetFriendsPaused(false);
    EXPECT_EQ(TestNotice::shown, "0821");
    INotices::SetFriendsPaused(true);
    add(FriendChallange, 8);
    EXPECT_TRUE(queue.CurrentNotification()) << "nothing goes for what has to wait";
    queue.RemoveNotificationsOfType(FriendOnline);
    EXPECT_FALSE(queue.CurrentNotification());
}
