#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>

#include "engine/data/Dates.h"

/// Remembers a moment for each key, such as when a friend was last sent a gift, in the settings store.
/// Moments are local wall-clock seconds since 1970. Changes are kept once PersistRecords is called.
class TimeRecords {
public:
    explicit TimeRecords(std::string_view identifier);

    bool HasRecordForKey(std::string_view key) const { return timestamps.contains(key); }
    /// 0 when there is none.
    int64_t GetRecordForKey(std::string_view key) const;

    void UpdateRecord(std::string_view recordKey, int64_t newTimeStamp);
    void UpdateRecord(std::string_view recordKey, const DateTime& newTime);
    void UpdateRecords(std::span<const std::string> recordKeys, int64_t newTimestamp);
    void UpdateRecords(std::span<const std::string> recordKeys, const DateTime& newTime);
    void DeleteRecord(std::string_view recordKey);

    void PersistRecords() const;
    /// Deletes what is stored; what is in memory stays, and the next PersistRecords stores it again.
    void Clear() const;

private:
    std::string settingsKey;
    std::map<std::string, int64_t, std::less<>> timestamps;
};

namespace Orv_ServicesUtils::Cooldown {

/// One waiting period that survives a restart.
class Cooldown {
public:
    /// The id must not be empty. A stored period that is over is forgotten.
    explicit Cooldown(std::string_view cooldownId, uint32_t defaultCooldownSeconds = 0);

    bool IsInCooldown() const;
    void StartCooldown() { StartCooldown(defaultCdSeconds); }
    void StartCooldown(uint32_t cooldownSeconds);
    void ResetCooldown();

private:
    void SaveCooldown() const;

    std::string settingsKey;
    std::string savedCooldown;  // the end date, empty while none runs
    uint32_t defaultCdSeconds;
};

}  // namespace Orv_ServicesUtils::Cooldown
