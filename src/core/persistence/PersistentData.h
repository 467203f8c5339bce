#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/data/Dates.h"

namespace KDT::Core {

/// Typed values by key.
class IPersistentData {
public:
    virtual ~IPersistentData() = default;
    virtual float GetFloat(std::string_view key, float defaultValue) = 0;
    virtual void SetFloat(std::string_view key, float value) = 0;
    virtual int GetInt(std::string_view key, int defaultValue) = 0;
    virtual void SetInt(std::string_view key, int value) = 0;
    virtual int64_t GetLong(std::string_view key, int64_t defaultValue) = 0;
    virtual void SetLong(std::string_view key, int64_t value) = 0;
    virtual std::string GetString(std::string_view key, std::string_view defaultValue) = 0;
    virtual void SetString(std::string_view key, std::string_view value) = 0;
    /// The first moment of the calendar when there is none. A date comes back with the ticks it was stored with, marked as UTC.
    virtual DateTime GetUtcDate(std::string_view key) = 0;
    virtual void SetUtcDate(std::string_view key, const DateTime& dateTime) = 0;
    virtual bool GetBool(std::string_view key, bool defaultValue) = 0;
    virtual void SetBool(std::string_view key, bool value) = 0;
    virtual bool HasKey(std::string_view key) = 0;
    virtual void DeleteAll() = 0;
    virtual void DeleteKey(std::string_view key) = 0;
    virtual void Save() = 0;
};

/// In the settings store: long numbers and dates as texts, switches as 1 and 0.
class DefaultPersistentData final : public IPersistentData {
public:
    float GetFloat(std::string_view key, float defaultValue) override;
    void SetFloat(std::string_view key, float value) override;
    int GetInt(std::string_view key, int defaultValue) override;
    void SetInt(std::string_view key, int value) override;
    int64_t GetLong(std::string_view key, int64_t defaultValue) override;
    void SetLong(std::string_view key, int64_t value) override;
    std::string GetString(std::string_view key, std::string_view defaultValue) override;
    void SetString(std::string_view key, std::string_view value) override;
    DateTime GetUtcDate(std::string_view key) override;
    void SetUtcDate(std::string_view key, const DateTime& dateTime) override;
    bool GetBool(std::string_view key, bool defaultValue) override;
    void SetBool(std::string_view key, bool value) override;
    bool HasKey(std::string_view key) override;
    void DeleteAll() override;
    void DeleteKey(std::string_view key) override;
    void Save() override;
};

class PersistentData {
public:
    /// Can be replaced; never null.
    static std::shared_ptr<IPersistentData> Implementation;
    static void ResetImplementation();
};

}  // namespace KDT::Core
