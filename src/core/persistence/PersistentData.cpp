#include "core/persistence/PersistentData.h"

#include <charconv>

#include "engine/storage/Settings.h"

namespace KDT::Core {

namespace {

/// Digits with at most a "-" before them; anything else gives the fallback.
int64_t ParseStrictly(std::string_view text, int64_t fallback) {
    int64_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? number : fallback;
}

const std::shared_ptr<IPersistentData>& Default() {
    static const std::shared_ptr<IPersistentData> instance = std::make_shared<DefaultPersistentData>();
    return instance;
}

}  // namespace

float DefaultPersistentData::GetFloat(std::string_view key, float defaultValue) {
    return Settings::Player().GetFloat(key, defaultValue);
}
void DefaultPersistentData::SetFloat(std::string_view key, float value) {
    Settings::Player().SetFloat(key, value);
}
int DefaultPersistentData::GetInt(std::string_view key, int defaultValue) {
    return Settings::Player().GetInt(key, defaultValue);
}
void DefaultPersistentData::SetInt(std::string_view key, int value) {
    Settings::Player().SetInt(key, value);
}
int64_t DefaultPersistentData::GetLong(std::string_view key, int64_t defaultValue) {
    return ParseStrictly(GetString(key, ""), defaultValue);
}
void DefaultPersistentData::SetLong(std::string_view key, int64_t value) {
    SetString(key, std::to_string(value));
}

std::string DefaultPersistentData::GetString(std::string_view key, std::string_view defaultValue) {
    return Settings::Player().GetText(key, defaultValue);
}
void DefaultPersistentData::SetString(std::string_view key, std::string_view value) {
    Settings::Player().SetText(key, value);
}

DateTime DefaultPersistentData::GetUtcDate(std::string_view key) {
    int64_t ticks = ParseStrictly(GetString(key, ""), 0);
    return DateTime(ticks < 0 || ticks > DateTime::mostTicks ? 0 : ticks, DateKind::Utc);
}
void DefaultPersistentData::SetUtcDate(std::string_view key, const DateTime& dateTime) {
    SetLong(key, dateTime.ticks);
}

bool DefaultPersistentData::GetBool(std::string_view key, bool defaultValue) {
    return GetInt(key, defaultValue) == 1;
}
void DefaultPersistentData::SetBool(std::string_view key, bool value) {
    SetInt(key, value);
}

bool DefaultPersistentData::HasKey(std::string_view key) {
    return Settings::Player().Has(key);
}
void DefaultPersistentData::DeleteAll() {
    Settings::Player().DeleteAll();
}
void DefaultPersistentData::DeleteKey(std::string_view key) {
    Settings::Player().Delete(key);
}
void DefaultPersistentData::Save() {
    Settings::Player().Save();
}

std::shared_ptr<IPersistentData> PersistentData::Implementation = Default();
void PersistentData::ResetImplementation() {
    Implementation = Default();
}

}  // namespace KDT::Core
