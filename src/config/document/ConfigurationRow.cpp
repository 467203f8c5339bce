/*
 * Reads typed values out of one row of the document. The constructor notes each column with a
 * pointer to its value, and the getters look the column up with Find, then convert through
 * CellText. List, colour and rectangle reads build on GetString, so they also get the control
 * group's text from an A/B cell. Nothing is copied from the document until a getter asks, so the
 * document has to outlive the row.
 */
#include "config/document/ConfigurationRow.h"

#include "config/document/CellText.h"
#include "core/time/DateTimeUtil.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/data/Numbers.h"

ConfigurationRow::ConfigurationRow(const Json& row) {
    if (!row.IsObject()) throw BadCell("is no row");
    cells.reserve(row.Size());
    for (const Json::Member& cell : row.Members()) {
        const Json& value = cell.value["_value"];
        // A cell without a "_value" isn't noted at all, so the getters treat it as missing and use
        // their defaults.
        if (!value.IsNull()) cells.push_back({cell.name, &value});
    }
}

std::string ConfigurationRow::GetString(std::string_view varName, std::string_view defaultValue) const {
    const Json* cell = Find(varName);
    if (!cell) return std::string(defaultValue);
    // The empty group name is meant to match no group, which leads GetGroupValue on to the control
    // group and then to the default.
    return cell->IsObject() ? ConfigurationABTestValue(*cell).GetGroupValue({}, defaultValue) : CellText::Of(*cell);
}

int ConfigurationRow::GetInt(std::string_view varName, int defaultVal) const {
    const Json* cell = Find(varName);
    if (!cell) return defaultVal;
    // A text is parsed in place, without the copy that Of would make. An A/B cell reads as a text
    // that is no number and gives 0, not the default.
    return cell->IsText() ? CellText::ToInt(cell->AsText()) : CellText::ToInt(CellText::Of(*cell));
}

float ConfigurationRow::GetFloat(std::string_view varName, float defaultVal) const {
    const Json* cell = Find(varName);
    if (!cell || cell->IsObject()) return defaultVal;
    // Numbers are taken directly, so they don't lose digits on a detour through text.
    return cell->IsNumber() ? static_cast<float>(cell->AsNumber()) : CellText::ToFloat(CellText::Of(*cell));
}

bool ConfigurationRow::GetBool(std::string_view varName) const {
    const Json* cell = Find(varName);
    return cell && CellText::ToSwitch(CellText::Of(*cell));
}

bool ConfigurationRow::GetBool(std::string_view varName, bool defaultValue) const {
    const Json* cell = Find(varName);
    // Only an A/B cell takes the default. A missing cell goes on to the plain read and is off.
    return cell && cell->IsObject() ? defaultValue : GetBool(varName);
}

std::vector<int> ConfigurationRow::GetIntArray(std::string_view varName, char delimiter) const {
    return CellText::ToIntList(GetString(varName), delimiter);
}

std::vector<float> ConfigurationRow::GetFloatArray(std::string_view varName, char delimiter) const {
    return CellText::ToFloatList(GetString(varName), delimiter);
}

std::vector<std::string> ConfigurationRow::GetStringArray(std::string_view varName, char delimiter) const {
    return CellText::Split(GetString(varName), delimiter);
}

// Unlike GetIntArray this drops bad pieces instead of counting them as 0: "4;x;6" cut at ";" gives
// 4, 6. Positions in the result may therefore differ from those in the text.
std::vector<int> ConfigurationRow::GetStringAsIntList(std::string_view varName, char splitSeparator) const {
    std::vector<int> numbers;
    std::string text = GetString(varName);
    if (text.empty()) return numbers;
    for (const std::string& piece : CellText::Split(text, splitSeparator)) {
        if (std::optional<int> number = Numbers::ParseInt(piece))
            numbers.push_back(*number);
        else
            Log::Error("Could not parse string as list for value --> varName={} val={}", varName, text);
    }
    return numbers;
}

Color ConfigurationRow::GetColor(std::string_view varName) const {
    std::string text = GetString(varName);
    if (text.empty()) return Color::white;
    // The leading "#" is optional in the sheet: "ff0000" is parsed as "#ff0000".
    if (text[0] != '#') text.insert(0, 1, '#');
    return Color::Parse(text).value_or(Color::white);
}

Rect ConfigurationRow::GetRect(std::string_view varName) const {
    std::string text = GetString(varName);
    if (text.empty()) return {};
    if (text == "none") return {0, 270, 300, 150};
    std::vector<float> numbers = CellText::ToFloatList(text, ',');
    // Ensures that the four reads below exist: "10,20" becomes 10, 20, 0, 0, and numbers after the
    // fourth are cut off.
    numbers.resize(4);
    return {numbers[0], numbers[1], numbers[2], numbers[3]};
}

std::optional<DateTime> ConfigurationRow::ParseDate(std::string_view varName) const {
    const Json* cell = Find(varName);
    return cell ? DateTimeBuilder::FromObject(CellText::Of(*cell)) : std::nullopt;
}

ConfigurationABTestValue ConfigurationRow::GetABTestValue(std::string_view abTest, std::string_view varName) const {
    const Json* cell = Find(varName);
    // Doesn't return, so the cell can be used without a check below.
    if (!cell) ThrowBadCell(varName, "", "value");
    // An A/B cell brings the name of its own test, and abTest is used only for a plain one.
    return cell->IsObject() ? ConfigurationABTestValue(*cell) : ConfigurationABTestValue(abTest, CellText::Of(*cell));
}

std::optional<ConfigurationABTestValue> ConfigurationRow::GetABTestValueIfExists(std::string_view varName) const {
    const Json* cell = Find(varName);
    if (!cell || !ConfigurationABTestValue::IsABTestCell(*cell)) return std::nullopt;
    return ConfigurationABTestValue(*cell);
}

std::vector<std::pair<std::string, std::string>> ConfigurationRow::GetAllData() const {
    std::vector<std::pair<std::string, std::string>> all;
    all.reserve(cells.size());
    for (const Cell& cell : cells) all.emplace_back(cell.column, CellText::Of(*cell.value));
    return all;
}

Json ConfigurationRow::GetAllDataObject() const {
    Json all = Json::Object();
    for (const Cell& cell : cells) all.Members().push_back({std::string(cell.column), *cell.value});
    return all;
}

// Starts where the last hit left off and wraps around, so reading the columns in order finds each
// at the first try. With 4 cells and next at 3, the places tried are 3, 0, 1, 2. A miss compares
// all the cells and leaves next alone. Since next changes here, even const reads write to the row.
const Json* ConfigurationRow::Find(std::string_view varName) const {
    for (size_t i = 0; i < cells.size(); i++) {
        size_t place = next + i < cells.size() ? next + i : next + i - cells.size();
        if (cells[place].column != varName) continue;
        // Keeps next a valid index, which the wrap-around above relies on: it subtracts the size
        // only once.
        next = place + 1 < cells.size() ? place + 1 : 0;
        return cells[place].value;
    }
    return nullptr;
}

void ConfigurationRow::ThrowBadCell(std::string_view varName, std::string_view text, std::string_view expected) {
    throw BadCell(Format("\"{}\" is \"{}\", which is no {}", varName, text, expected));
}
