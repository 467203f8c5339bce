#include "core/time/TimeRecords.h"

#include <stdexcept>

#include "core/time/DateTimeUtil.h"
#include "core/time/UnixTime.h"
#include "engine/data/Json.h"
#include "engine/storage/Settings.h"

using Orv_ServicesUtils::UnixTimeStampUtil;

TimeRecords::TimeRecords(std::string_view identifier) : settingsKey("time_records_" + std::string(identifier)) {
    std::optional<Json> stored = Json::Parse(Settings::Player().GetText(settingsKey));
    if (!stored || !stored->IsObject()) return;
    for (const Json::Member& record : stored->Members()) timestamps.insert_or_assign(record.name, record.value.AsWhole());
}

int64_t TimeRecords::GetRecordForKey(std::string_view key) const {
    auto record = timestamps.find(key);
    return record == timestamps.end() ? 0 : record->second;
}

void TimeRecords::UpdateRecord(std::string_view recordKey, int64_t newTimeStamp) {
    timestamps.insert_or_assign(std::string(recordKey), newTimeStamp);
}

void TimeRecords::UpdateRecord(std::string_view recordKey, const DateTime& newTime) {
    UpdateRecord(recordKey, UnixTimeStampUtil::ConvertToLongSeconds(newTime));
}

void TimeRecords::UpdateRecords(std::span<const std::string> recordKeys, int64_t newTimestamp) {
    for (const std::string& key : recordKeys) UpdateRecord(key, newTimestamp);
}

void TimeRecords::UpdateRecords(std::span<const std::string> recordKeys, const DateTime& newTime) {
    UpdateRecords(recordKeys, UnixTimeStampUtil::ConvertToLongSeconds(newTime));
}

void TimeRecords::DeleteRecord(std::string_view recordKey) {
    auto record = timestamps.find(recordKey);
    if (record != timestamps.end()) timestamps.erase(record);
}

void TimeRecords::PersistRecords() const {
    if (timestamps.empty()) return Clear();
    Json records = Json::Object();
    for (const auto& [key, seconds] : timestamps) records.Set(key, seconds);
    Settings::Player().SetText(settingsKey, records.Write());
}

void TimeRecords::Clear() const {
    Settings::Player().Delete(settingsKey);
}

namespace Orv_ServicesUtils::Cooldown {

Cooldown::Cooldown(std::string_view cooldownId, uint32_t defaultCooldownSeconds)
    : settingsKey(std::string(cooldownId) + "_cd_date_ppk"), defaultCdSeconds(defaultCooldownSeconds) {
    if (cooldownId.empty()) throw std::invalid_argument("Parameter cannot be null: Cooldown");
    savedCooldown = Settings::Player().GetText(settingsKey);
    if (!IsInCooldown()) ResetCooldown();
}

bool Cooldown::IsInCooldown() const {
    if (savedCooldown.empty()) return false;
    std::optional<DateTime> end = DateTimeUtil::DateStrToDateTime(savedCooldown);
    return end && *end > DateTime::LocalNow();
}

void Cooldown::StartCooldown(uint32_t cooldownSeconds) {
    savedCooldown = DateTimeUtil::DateTimeToDateStr(DateTime::LocalNow().AddSeconds(cooldownSeconds));
    SaveCooldown();
}

void Cooldown::SaveCooldown() const {
    Settings::Player().SetText(settingsKey, savedCooldown);
}

void Cooldown::ResetCooldown() {
    savedCooldown.clear();
    Settings::Player().Delete(settingsKey);
}

}  // namespace Orv_ServicesUtils::Cooldown
