/*
 * Turns compact rows of plain values into the document that the configuration parser takes, makes
 * that document current and rebuilds the version matrix from there. Handlers made through the type
 * below are initialised only after this, so they are built with the sheets already in place.
 */
#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <string_view>

#include "config/ConfigurationHandlers.h"
#include "config/document/ConfigurationParser.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"

/// Puts sheets in use that are written as plain values: R"({"bagsList": [{"id": 3000, "itemsType": "vip"}]})".
inline void UseSheets(std::string_view sheets) {
    std::string fault;
    std::optional<Json> plain = Json::Parse(sheets, &fault);
    ASSERT_TRUE(plain) << fault;
    auto document = std::make_shared<Json>(Json::Object());
    for (const Json::Member& sheet : plain->Members()) {
        Json rows = Json::List();
        for (const Json& row : sheet.value.Items()) {
            Json cells = Json::Object();
            // Each bare value gets its own cell object, so "id": 3000 in a test becomes "id":
            // {"_value": 3000}.
            for (const Json::Member& cell : row.Members()) cells.Set(cell.name, Json::Object({{"_value", cell.value}}));
            rows.Add(std::move(cells));
        }
        document->Set(sheet.name, std::move(rows));
    }
    const LogCapture withoutTheMissingSheets;
    ConfigurationParser::Initialize(document);
    VersionMatrix::Rebuild();
}

/// All handlers, built from these sheets.
struct HandlersFor : ConfigurationHandlers {
    explicit HandlersFor(std::string_view sheets) {
        UseSheets(sheets);
        const LogCapture withoutTheMissingSheets;
        InitializeHandlers();
    }
};
