#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Enumeration.h"

/// The kinds of build that a choice can be preset for.
enum class BuildConfigurationPredefinedSet { NONE, EDITOR, DEVELOPMENT, TEST_BUNDLES, LIVE, TEST_CONFIG, STAGING };
VALUE_NAMES(BuildConfigurationPredefinedSet, NONE, EDITOR, DEVELOPMENT, TEST_BUNDLES, LIVE, TEST_CONFIG, STAGING)

/// One choice of a build value.
struct PredefinableString {
    std::string value;
    std::vector<BuildConfigurationPredefinedSet> useInPredefinedSets = {};

    bool IsPredefinedFor(BuildConfigurationPredefinedSet predefinedSet) const;
};

/// A named value with a few choices, or a text of one's own. What was chosen is kept in the player's settings.
class BuildConfigurationData {
public:
    struct Choice {
        std::string key;
        PredefinableString data;
    };

    /// Takes what was chosen before, else the choice that is preset for this kind of build, else the one for live builds.
    BuildConfigurationData(std::string configDataId, std::vector<Choice> defaultValues, BuildConfigurationPredefinedSet initial);

    /// The value in use. A choice that no longer exists reads as the one preset for live builds.
    std::string GetCurrentValue() const;
    /// Nothing while a text of one's own is in use.
    std::optional<std::string> GetCurrentKey() const;
    bool IsUsingCustomData() const { return useCustomData; }
    const std::string& GetCustomValue() const { return customData; }
    std::optional<std::string> GetDataValue(std::string_view key) const;
    std::vector<std::string> GetAllPossibleKeys() const;

    /// False, and no change, for an unknown key.
    bool SetKey(std::string_view key);
    void SetCustomData(std::string text);
    /// Gives whoever edits the text of one's own the value in use to start from.
    void PrepareCustomValue();
    /// False, and no change, when no choice is preset for the set.
    bool OverrideWithPredefinedSet(BuildConfigurationPredefinedSet predefinedSet);
    void SavePrefs() const;

    /// "LIVE: 'https://...'", for the debug pages.
    std::string LogValueState() const;

private:
    const Choice* Find(std::string_view key) const;
    const Choice* FindPreset(BuildConfigurationPredefinedSet predefinedSet) const;

    std::string settingsConfigDataId;
    std::vector<Choice> dataValues;
    std::string currentKey;
    bool useCustomData = false;
    std::string customData;
};
