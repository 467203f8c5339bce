#include "flow/notifications/GolfLocalNotifications.h"

#include "engine/math/Random.h"
#include "luckyshot/LuckyShotManager.h"
#include "menu/doors/FreeCoins.h"
#include "promotions/GolfPromoManager.h"
#include "rewards/boxes/BoxesManager.h"
#include "services/notifications/LocalNotificationsManager.h"

REGISTER(GolfLocalNotifications) {}

void GolfLocalNotifications::OnWake() {
    LocalNotificationsManager::GetOrCreate(true)->Scheduling.Once(this, &GolfLocalNotifications::ScheduleGameNotifications);
}

/// One of three texts.
static void ScheduleRandomNotification(LocalNotificationsManager& device, const std::string& id, const std::string& text, float seconds) {
    const std::string number = std::to_string(Random::Shared().Whole(1, 4));
    device.ScheduleNotificationWithSafeTimeSpan(id + number, text + number, seconds);
}

/// The player who has the prize of an offer needn't hear of it any more.
static void ScheduleOffers(LocalNotificationsManager& device) {
    GolfPromoManager* game = GolfPromoManager::Instance();
    auto* offers = Corvalen::PromoSystem::PromoManager::Instance();
    if (!game || !offers) return;
    const std::string done = game->Pom().HasBeenUnlocked() ? game->PrizePromotion() : "";
    for (const auto& notice : offers->GetAllNotifications())
        if (notice.Offer != done)
            device.ScheduleNotif(LocalNotificationsManager::SPECIAL_OFFERS, notice.Message, notice.Message, notice.TimeOffset);
}

void GolfLocalNotifications::ScheduleGameNotifications(LocalNotificationsManager& device) {
    constexpr double day = 24 * 60 * 60;
    device.ScheduleNotificationWithSafeTimeSpan("reminder_1", "notif_generic_1", day);
    device.ScheduleNotificationWithSafeTimeSpan("reminder_3", "notif_generic_2", 3 * day);
    device.ScheduleNotificationWithSafeTimeSpan("reminder_7", "notif_generic_3", 7 * day);

    const IFreeCoins* coins = RoomAbove<IFreeCoins>();
    if (coins && !coins->IsFreeCoinsBonusReady())
        ScheduleRandomNotification(device, "free_coins_", "notif_freecoins_", coins->TimeToNextFreeCoinsBonus());
    const LuckyShotManager* luckyShot = LuckyShotManager::Instance();
    if (luckyShot && luckyShot->TimeToNextFreeShot() > 0)
        device.ScheduleNotificationWithSafeTimeSpan("lucky_shot", "notif_lucky_shot_1", luckyShot->TimeToNextFreeShot());
    const BoxesManager* boxes = BoxesManager::Instance();
    if (boxes && boxes->IsThereTimedBoxOpening())
        ScheduleRandomNotification(device, "timed_box_ready_", "notif_bag_ready_", boxes->TimeToOpeningTimedBox());
    ScheduleOffers(device);
}
