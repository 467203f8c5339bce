#pragma once

#include <map>
#include <string>
#include <vector>

/// The game's configuration sheets, so that server and client speak of the same products, tiers and prizes.
class Sheets {
public:
    class Row {
    public:
        int Number(const std::string& column, int otherwise = 0) const;
        std::string Text(const std::string& column) const;             // empty without a value
        std::vector<int> Numbers(const std::string& column) const;     // from "3,5,8"
        std::string Part(const std::string& column, int index) const;  // of "coins,cash"; empty behind the last one
        /// For a later game: today's doesn't know it.
        bool IsHidden() const { return Number("minClientVersion") > 1; }

        std::map<std::string, std::string> values;
    };

    /// Empty sheets when the file is missing.
    explicit Sheets(const std::string& configurationFile);

    const std::vector<Row>& Rows(const std::string& sheet) const;
    /// For sheets of one row; an empty one when it is missing.
    const Row& First(const std::string& sheet) const;
    /// The first row whose column holds this value; null without one.
    const Row* Find(const std::string& sheet, const std::string& column, const std::string& value) const;

private:
    std::map<std::string, std::vector<Row>> sheets;
};
