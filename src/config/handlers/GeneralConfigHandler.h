#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "config/document/ConfigurationABTestValue.h"
#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"

class Json;

enum class GroupShopRevampTypes { Default, OldCoinsPopup, Animations };

/// What a player gets for signing in with a social network.
struct FacebookLoginPrizeInfo {
    int productID = 0, amount = 0;
};

/// Loose values by key. Every reader brings its own default, so a missing key never stops a feature.
class GeneralConfigHandler final : public ConfigHandler {
public:
    GeneralConfigHandler();
    ~GeneralConfigHandler() override;
    void OnConfigFileProcessed() override;
    bool IsLoaded() const { return isLoaded; }

    std::string GetStringValue(std::string_view key, std::string_view defaultValue = {}) const;
    /// Fractions are rounded, halves to the even number.
    int GetIntValue(std::string_view key, int defaultValue) const;
    float GetFloatValue(std::string_view key, float defaultValue) const;
    /// Only the words true and false count: "1" gives the default.
    bool GetBoolValue(std::string_view key, bool defaultValue) const;
    std::vector<int> GetIntArray(std::string_view key, char delimiter) const;

    /// For values that may differ between test groups. A group without a value of its own gets the default.
    int GetIntAbTestedValue(std::string_view key, int defaultValue) const;
    bool GetBoolAbTestedValue(std::string_view key, bool defaultValue) const;
    GroupShopRevampTypes GetGroupShopRevampTypes() const;

    /// What the score flyer shows for a hole finished in so many shots; 0 for none.
    int GetPointsByShotsCount(int shotsCount) const;

    /// Chooses the prize of the player's group: after every session start, when the groups are known.
    void SaveLoginPrizeInfo();
    FacebookLoginPrizeInfo GetLoginPrizeInfo() const { return loginPrizeInfo; }

private:
    const Json* Find(std::string_view key) const;
    /// Nothing for a missing key, empty for a plain value.
    std::optional<std::string> GetAbTestedValueRaw(std::string_view key) const;

    RecordTable<std::string, Json> generalDictionary;
    std::unordered_map<int, int> pointsByShotsCount;
    std::optional<ConfigurationABTestValue> facebookLoginBonus;
    FacebookLoginPrizeInfo loginPrizeInfo;
    bool isLoaded = false;
};
