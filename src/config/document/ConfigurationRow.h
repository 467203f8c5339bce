#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "config/document/ConfigurationABTestValue.h"
#include "engine/data/Dates.h"
#include "engine/data/Enumeration.h"
#include "engine/math/Color.h"
#include "engine/math/Rect.h"

class Json;

/// A cell that its row can't do without is missing, or names nothing.
class BadCell : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// One row of a sheet: named cells. Valid until the next configuration is loaded.
///
/// A missing cell gives the caller's default; a text that is no number gives 0. Only the reads that say so fail.
class ConfigurationRow {
public:
    explicit ConfigurationRow(const Json& row);

    bool Has(std::string_view varName) const { return Find(varName) != nullptr; }

    std::string GetString(std::string_view varName, std::string_view defaultValue = {}) const;
    int GetInt(std::string_view varName, int defaultVal = 0) const;
    float GetFloat(std::string_view varName, float defaultVal = 0) const;
    bool GetBool(std::string_view varName) const;
    /// For cells that may hold an A/B value, which gives the default.
    bool GetBool(std::string_view varName, bool defaultValue) const;
    std::vector<int> GetIntArray(std::string_view varName, char delimiter) const;
    std::vector<float> GetFloatArray(std::string_view varName, char delimiter) const;
    /// One empty piece when there is nothing.
    std::vector<std::string> GetStringArray(std::string_view varName, char delimiter) const;
    /// Leaves out, with a log line, what is no number.
    std::vector<int> GetStringAsIntList(std::string_view varName, char splitSeparator) const;
    /// Opaque white when the cell is missing or no colour.
    Color GetColor(std::string_view varName) const;
    /// "x,y,width,height", or "none" for the usual place of a picture.
    Rect GetRect(std::string_view varName) const;
    /// Throws a BadCell when the cell names no value.
    template <NamedEnumeration T>
    T GetEnum(std::string_view varName) const {
        std::string text = GetString(varName);
        if (std::optional<T> value = Parse<T>(text)) return *value;
        ThrowBadCell(varName, text, EnumerationOf(T{}).TypeName());
    }
    template <NamedEnumeration T>
    T GetEnum(std::string_view varName, T whenEmpty) const {
        return GetString(varName).empty() ? whenEmpty : GetEnum<T>(varName);
    }
    /// Dates as texts, day numbers or Unix time; UTC when the text names no zone.
    std::optional<DateTime> ParseDate(std::string_view varName) const;

    /// A plain cell is the same for every group of the test. Throws a BadCell when there is no such cell.
    ConfigurationABTestValue GetABTestValue(std::string_view abTest, std::string_view varName) const;
    std::optional<ConfigurationABTestValue> GetABTestValueIfExists(std::string_view varName) const;

    /// Every column with its text, in their order.
    std::vector<std::pair<std::string, std::string>> GetAllData() const;
    /// Every column with its value as it stands in the document.
    Json GetAllDataObject() const;

private:
    struct Cell {
        std::string_view column;
        const Json* value;
    };
    const Json* Find(std::string_view varName) const;
    [[noreturn]] static void ThrowBadCell(std::string_view varName, std::string_view text, std::string_view expected);

    std::vector<Cell> cells;
    mutable size_t next = 0;  // readers ask for the columns in about the order in which they stand
};
