#include "net/login/LoginDates.h"

#include "config/player/PlayerData.h"
#include "core/time/DateTimeUtil.h"
#include "engine/storage/Settings.h"

void LoginDates::OnSessionState() {
    Settings& settings = Settings::Player();
    const std::string key = "ppk_first_login_date" + PlayerData::Instance()->Id();
    const std::string stored = settings.GetText(key);
    const DateTime now = DateTime::LocalNow();
    std::optional<DateTime> first = DateTimeUtil::DateStrToDateTime(stored);
    if (stored.empty() || !first || first->ticks > now.ticks) {
        first = now;
        settings.SetText(key, DateTimeUtil::DateTimeToDateStr(now));
    }
    DaysSinceFirstLogin = static_cast<int>((now.ticks - first->ticks) / DateTime::ticksPerDay);
}
