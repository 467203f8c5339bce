#pragma once

#include <concepts>
#include <map>
#include <string>
#include <string_view>
#include <vector>

class Json;

/// A value that may differ between the groups of an A/B test. The readers differ in what they give a group that has no value of its own.
class ConfigurationABTestValue {
public:
    std::string AbTestName;

    ConfigurationABTestValue() = default;
    /// From {"name": test, "<group>": value, ...}.
    explicit ConfigurationABTestValue(const Json& cell);
    /// The same plain value for every group. Commas separate the items of a list here, as "|" does in a group's value.
    ConfigurationABTestValue(std::string_view test, std::string_view plainText);

    static bool IsABTestCell(const Json& cell);

    /// The group's number, else that of the group "default", else 0.
    int GetGroupValue(std::string_view group) const;
    /// The group's text, else that of the group "default", else the caller's.
    std::string GetGroupValue(std::string_view group, std::string_view defaultValue) const;
    /// The group's number, else the caller's.
    float GetGroupValue(std::string_view group, std::same_as<float> auto defaultValue) const { return GetFloat(group, defaultValue); }
    /// The group's switch, else the caller's; also when the text is no such word.
    bool GetGroupValue(std::string_view group, std::same_as<bool> auto defaultValue) const { return GetSwitch(group, defaultValue); }
    /// The group's list, else that of the group "default", else none.
    std::vector<int> GetGroupValues(std::string_view group) const;

private:
    const std::string* Find(std::string_view group) const;
    const std::string* FindOrControl(std::string_view group) const;
    float GetFloat(std::string_view group, float defaultValue) const;
    bool GetSwitch(std::string_view group, bool defaultValue) const;

    std::map<std::string, std::string, std::less<>> values;  // by group
};
