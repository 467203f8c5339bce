#include "server/Sheets.h"

#include <charconv>
#include <fstream>
#include <sstream>

#include "engine/data/Json.h"
#include "engine/data/Log.h"

namespace {

/// A value that differs between groups of players stands as {"name": test, "default": value, ...}: the server takes the default.
std::string AsText(const Json& value) {
    if (value.IsObject()) return value.Has("default") ? AsText(value["default"]) : "";
    return value.IsText() ? value.AsText() : value.Write();
}

int AsNumber(const std::string& text, int otherwise) {
    int number = otherwise;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

}  // namespace

Sheets::Sheets(const std::string& configurationFile) {
    std::ostringstream text;
    text << std::ifstream(configurationFile).rdbuf();
    const std::optional<Json> content = Json::Parse(text.str());
    if (!content || !content->Has("gameConfig")) {
        Log::Warning("practice server: no configuration sheets in {}", configurationFile);
        return;
    }
    for (const Json::Member& sheet : (*content)["gameConfig"].Members()) {
        for (const Json& cells : sheet.value.Items()) {
            Row& row = sheets[sheet.name].emplace_back();
            for (const auto& [column, cell] : cells.Members())
                row.values[column] = cell.IsObject() && !cell.Has("_value") ? "" : AsText(cell.IsObject() ? cell["_value"] : cell);
        }
    }
}

const std::vector<Sheets::Row>& Sheets::Rows(const std::string& sheet) const {
    static const std::vector<Row> none;
    auto found = sheets.find(sheet);
    return found == sheets.end() ? none : found->second;
}

const Sheets::Row& Sheets::First(const std::string& sheet) const {
    static const Row none;
    const std::vector<Row>& rows = Rows(sheet);
    return rows.empty() ? none : rows.front();
}

const Sheets::Row* Sheets::Find(const std::string& sheet, const std::string& column, const std::string& value) const {
    for (const Row& row : Rows(sheet)) {
        if (row.Text(column) == value) return &row;
    }
    return nullptr;
}

std::string Sheets::Row::Text(const std::string& column) const {
    auto found = values.find(column);
    return found == values.end() ? "" : found->second;
}

int Sheets::Row::Number(const std::string& column, int otherwise) const {
    return AsNumber(Text(column), otherwise);
}

std::string Sheets::Row::Part(const std::string& column, int index) const {
    std::istringstream parts(Text(column));
    std::string part;
    for (int i = 0; i <= index; i++)
        if (!std::getline(parts, part, ',')) return "";
    return part;
}

std::vector<int> Sheets::Row::Numbers(const std::string& column) const {
    std::vector<int> numbers;
    std::istringstream parts(Text(column));
    for (std::string part; std::getline(parts, part, ',');) numbers.push_back(AsNumber(part, 0));
    return numbers;
}
