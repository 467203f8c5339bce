/*
 * Holds one text per test group and converts it only when a reader asks for it. A cell that is an
 * object fills the map with its members, while a plain value is stored once under the control
 * group. The public readers go through one of two lookups: FindOrControl falls back to the control
 * group, Find doesn't. CellText then does the conversion.
 */
#include "config/document/ConfigurationABTestValue.h"

#include <algorithm>

#include "config/GolfABTests.h"
#include "config/document/CellText.h"
#include "engine/data/Json.h"

ConfigurationABTestValue::ConfigurationABTestValue(const Json& cell) {
    // The member "name" lands in the map too, next to the groups. For a repeated member the first
    // one stays, as try_emplace doesn't overwrite.
    for (const Json::Member& member : cell.Members()) values.try_emplace(member.name, CellText::Of(member.value));
    AbTestName = CellText::Of(cell["name"]);
}

ConfigurationABTestValue::ConfigurationABTestValue(std::string_view test, std::string_view plainText) : AbTestName(test) {
    std::string text(plainText);
    // GetGroupValues cuts at "|" only, so "1,2,3" has to be stored as "1|2|3" to come back as
    // three numbers.
    std::replace(text.begin(), text.end(), ',', '|');
    values.emplace(GolfABTests::ControlGroupName, std::move(text));
}

bool ConfigurationABTestValue::IsABTestCell(const Json& cell) {
    return cell.IsObject() && !cell["name"].IsNull();
}

int ConfigurationABTestValue::GetGroupValue(std::string_view group) const {
    const std::string* text = FindOrControl(group);
    return text ? CellText::ToInt(*text) : 0;
}

std::string ConfigurationABTestValue::GetGroupValue(std::string_view group, std::string_view defaultValue) const {
    const std::string* text = FindOrControl(group);
    return text ? *text : std::string(defaultValue);
}

std::vector<int> ConfigurationABTestValue::GetGroupValues(std::string_view group) const {
    const std::string* text = FindOrControl(group);
    return text ? CellText::ToIntList(*text, '|') : std::vector<int>();
}

// Uses Find, so a group without its own text gets the caller's default even when the control group
// has a value.
float ConfigurationABTestValue::GetFloat(std::string_view group, float defaultValue) const {
    const std::string* text = Find(group);
    return text ? CellText::ToFloat(*text) : defaultValue;
}

bool ConfigurationABTestValue::GetSwitch(std::string_view group, bool defaultValue) const {
    const std::string* text = Find(group);
    return text ? CellText::ToTestedSwitch(*text, defaultValue) : defaultValue;
}

// The pointer leads into the map and is good only as long as this object lives.
const std::string* ConfigurationABTestValue::Find(std::string_view group) const {
    auto found = values.find(group);
    return found == values.end() ? nullptr : &found->second;
}

const std::string* ConfigurationABTestValue::FindOrControl(std::string_view group) const {
    const std::string* text = Find(group);
    return text ? text : Find(GolfABTests::ControlGroupName);
}
