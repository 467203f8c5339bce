#pragma once

#include <functional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "config/document/ConfigurationParser.h"
#include "config/document/RecordTable.h"
#include "engine/data/Log.h"

/// Which versions of the game a sheet's rows are for, by "minClientVersion" and "maxClientVersion".
enum class Gate {
    None,    // every row for everybody
    Least,   // only the first counts
    Range,   // both; a last version of 0 means no end
    Strict,  // both; a row that names no last version is for nobody
};
bool IsForThisVersion(const ConfigurationRow& row, Gate gate, int clientVersionId);

/// Which of two rows with the same key counts.
enum class Twice { FirstCounts, LastCounts };

/// How the rows of a sheet become records: a table of columns, fields and defaults.
/// A row that can't be read is left out and named in the log.
///
///     Sheet<BoxConfig> BoxSheet() {
///         return Sheet<BoxConfig>("bagsList")
///             .Column("id", &BoxConfig::ID)
///             .Column("itemsType", &BoxConfig::Category);
///     }
///     boxes = BoxSheet().ReadTable(&BoxConfig::ID);
template <typename Record>
class Sheet {
public:
    explicit Sheet(std::string name, Gate gate = Gate::None) : Sheet(std::vector{std::move(name)}, gate) {}
    /// Several sheets that are read as one.
    Sheet(std::vector<std::string> names, Gate gate) : names(std::move(names)), gate(gate) {}

    /// A number or text keeps its initial value when the cell is missing; a switch is off then, a list empty. An enumeration without a
    /// fallback needs its cell.
    template <typename Value, typename Owner>
    Sheet Column(std::string column, Value Owner::*field) && {
        return std::move(*this).Also([column = std::move(column), field](const ConfigurationRow& row, Record& record) {
            record.*field = ReadCell(row, column, record.*field);
        });
    }
    template <NamedEnumeration Value, typename Owner>
    Sheet Column(std::string column, Value Owner::*field, Value whenEmpty) && {
        return std::move(*this).Also([column = std::move(column), field, whenEmpty](const ConfigurationRow& row, Record& record) {
            record.*field = row.GetEnum(column, whenEmpty);
        });
    }
    /// A value that may differ between the groups of this test.
    template <typename Owner>
    Sheet Column(std::string column, ConfigurationABTestValue Owner::*field, std::string test) && {
        return std::move(*this).Also(
            [column = std::move(column), field, test = std::move(test)](const ConfigurationRow& row, Record& record) {
                record.*field = row.GetABTestValue(test, column);
            });
    }
    /// What no single column gives.
    Sheet Also(std::function<void(const ConfigurationRow&, Record&)> read) && {
        columns.push_back(std::move(read));
        return std::move(*this);
    }

    /// The number of its row, for whoever has to say more about it.
    Sheet RowNumber(int Record::*field) && {
        rowNumber = field;
        return std::move(*this);
    }

    std::vector<Record> Read() const {
        std::vector<Record> records;
        const int version = gate == Gate::None ? 0 : VersionMatrix::Current();
        for (const std::string& name : names) {
            int line = 0;
            for (const auto& row : ConfigurationParser::GetList(name)) {
                line++;
                if (!IsForThisVersion(*row, gate, version)) continue;
                try {
                    Record record;
                    if (rowNumber) record.*rowNumber = line;
                    for (const auto& read : columns) read(*row, record);
                    records.push_back(std::move(record));
                } catch (const BadCell& fault) {
                    Log::Warning("Sheet {}, row {} is left out: {}", name, line, fault.what());
                }
            }
        }
        return records;
    }

    template <typename Key, typename Owner>
    RecordTable<Key, Record> ReadTable(Key Owner::*key, Twice twice = Twice::FirstCounts) const {
        RecordTable<Key, Record> table;
        for (Record& record : Read()) {
            Key id = record.*key;
            if (twice == Twice::LastCounts)
                table.Set(id, std::move(record));
            else if (!table.AddUnique(id, std::move(record)))
                Log::Warning("Sheet {}: {} stands there twice, the first row counts", names[0], id);
        }
        return table;
    }

private:
    template <typename Value>
    static Value ReadCell(const ConfigurationRow& row, const std::string& column, const Value& initial) {
        if constexpr (std::is_same_v<Value, bool>)
            return row.GetBool(column);
        else if constexpr (std::is_integral_v<Value>)
            return static_cast<Value>(row.GetInt(column, static_cast<int>(initial)));
        else if constexpr (std::is_same_v<Value, float>)
            return row.GetFloat(column, initial);
        else if constexpr (std::is_same_v<Value, std::string>)
            return row.GetString(column, initial);
        else if constexpr (std::is_same_v<Value, std::vector<int>>)
            return row.GetIntArray(column, ',');
        else if constexpr (std::is_same_v<Value, std::vector<float>>)
            return row.GetFloatArray(column, ',');
        else if constexpr (std::is_same_v<Value, std::vector<std::string>>)
            return row.GetStringArray(column, ',');
        else if constexpr (std::is_same_v<Value, Color>)
            return row.GetColor(column);
        else
            return row.GetEnum<Value>(column);
    }

    std::vector<std::string> names;
    Gate gate;
    int Record::*rowNumber = nullptr;
    std::vector<std::function<void(const ConfigurationRow&, Record&)>> columns;
};
