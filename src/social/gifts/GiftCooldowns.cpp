#include "social/gifts/GiftCooldowns.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/SocialConfigurationHandler.h"
#include "engine/time/Clocks.h"

int GiftCooldowns::Length() {
    return ConfigurationHandlers::Current().SocialConfigHandler->CurrentGiftingConfigData.GiftCooldownSecs;
}

bool GiftCooldowns::HasElapsed(const std::string& userId) {
    const int64_t left = ends.GetRecordForKey(userId) - WallClock::UnixSeconds();
    if (left > Length()) Start(std::span(&userId, 1));
    return left <= 0;
}

void GiftCooldowns::StartFor(std::span<const std::string> userIds, int64_t seconds) {
    ends.UpdateRecords(userIds, WallClock::UnixSeconds() + seconds);
    ends.PersistRecords();
}

void GiftCooldowns::Clear() {
    ends.Clear();
    ends = TimeRecords(identifier);
}
