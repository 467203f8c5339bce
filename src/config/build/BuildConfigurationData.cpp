#include "config/build/BuildConfigurationData.h"

#include <algorithm>

#include "engine/data/Expect.h"
#include "engine/storage/Settings.h"

namespace {
constexpr std::string_view ppCurrentKey = "_key", ppUseCustomData = "_use_custom", ppCustomData = "_custom_data";
}

bool PredefinableString::IsPredefinedFor(BuildConfigurationPredefinedSet predefinedSet) const {
    return std::find(useInPredefinedSets.begin(), useInPredefinedSets.end(), predefinedSet) != useInPredefinedSets.end();
}

BuildConfigurationData::BuildConfigurationData(std::string configDataId, std::vector<Choice> defaultValues,
                                               BuildConfigurationPredefinedSet initial)
    : settingsConfigDataId(std::move(configDataId)), dataValues(std::move(defaultValues)) {
    Expect(!settingsConfigDataId.empty() && !dataValues.empty(), "BuildConfigurationData initialized with null or invalid arguments!");
    const Settings& settings = Settings::Player();
    currentKey = settings.GetText(settingsConfigDataId + std::string(ppCurrentKey));
    useCustomData = settings.GetInt(settingsConfigDataId + std::string(ppUseCustomData), -1) > 0;
    customData = settings.GetText(settingsConfigDataId + std::string(ppCustomData));
    if (currentKey.empty() && !useCustomData && !OverrideWithPredefinedSet(initial))
        OverrideWithPredefinedSet(BuildConfigurationPredefinedSet::LIVE);
    SavePrefs();
}

std::string BuildConfigurationData::GetCurrentValue() const {
    if (useCustomData) return customData;
    const Choice* chosen = Find(currentKey);
    if (!chosen) chosen = FindPreset(BuildConfigurationPredefinedSet::LIVE);
    return chosen ? chosen->data.value : std::string();
}

std::optional<std::string> BuildConfigurationData::GetCurrentKey() const {
    return useCustomData ? std::nullopt : std::optional(currentKey);
}

std::optional<std::string> BuildConfigurationData::GetDataValue(std::string_view key) const {
    const Choice* choice = Find(key);
    return choice ? std::optional(choice->data.value) : std::nullopt;
}

std::vector<std::string> BuildConfigurationData::GetAllPossibleKeys() const {
    std::vector<std::string> keys;
    for (const Choice& choice : dataValues) keys.push_back(choice.key);
    return keys;
}

bool BuildConfigurationData::SetKey(std::string_view key) {
    if (!Find(key)) return false;
    useCustomData = false;
    currentKey = key;
    SavePrefs();
    return true;
}

void BuildConfigurationData::SetCustomData(std::string text) {
    useCustomData = true;
    customData = std::move(text);
    SavePrefs();
}

void BuildConfigurationData::PrepareCustomValue() {
    if (!useCustomData && customData.empty()) customData = GetCurrentValue();
}

bool BuildConfigurationData::OverrideWithPredefinedSet(BuildConfigurationPredefinedSet predefinedSet) {
    const Choice* preset = FindPreset(predefinedSet);
    if (!preset) return false;
    currentKey = preset->key;
    customData = preset->data.value;
    useCustomData = false;
    SavePrefs();
    return true;
}

void BuildConfigurationData::SavePrefs() const {
    Settings& settings = Settings::Player();
    settings.SetText(settingsConfigDataId + std::string(ppCurrentKey), currentKey);
    settings.SetInt(settingsConfigDataId + std::string(ppUseCustomData), useCustomData ? 1 : -1);
    settings.SetText(settingsConfigDataId + std::string(ppCustomData), customData);
}

std::string BuildConfigurationData::LogValueState() const {
    return (useCustomData ? "Custom data: " : currentKey + ": ") + "'" + GetCurrentValue() + "'";
}

const BuildConfigurationData::Choice* BuildConfigurationData::Find(std::string_view key) const {
    auto found = std::find_if(dataValues.begin(), dataValues.end(), [&](const Choice& choice) { return choice.key == key; });
    return found == dataValues.end() ? nullptr : &*found;
}

const BuildConfigurationData::Choice* BuildConfigurationData::FindPreset(BuildConfigurationPredefinedSet predefinedSet) const {
    auto found = std::find_if(dataValues.begin(), dataValues.end(),
                              [&](const Choice& choice) { return choice.data.IsPredefinedFor(predefinedSet); });
    return found == dataValues.end() ? nullptr : &*found;
}
