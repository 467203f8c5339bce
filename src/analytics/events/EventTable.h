#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Json.h"

/// What one kind of event may tell. Who reports an event and who takes it in both go by these tables.
struct EventTable {
    struct Field {
        enum class Kind { Text, Whole, Fraction, Switch, List };
        std::string_view key;
        Kind kind = Kind::Text;
        size_t longest = 0;  // of a text, in 16-bit units; 0 for any
        bool isRequired = true;
        bool isPersonal = false;  // tells who the player is elsewhere; left out when he doesn't want that
    };
    std::string_view type;
    std::vector<Field> fields;  // in the order in which they are written

    /// Null for a type that doesn't exist.
    static const EventTable* Find(std::string_view type);

    /// A line for each field that is missing, too long, of another kind or not in the table.
    std::vector<std::string> FaultsOf(const Json& event) const;
    /// The event as text, in the order of the table.
    std::string Write(const Json& event) const;
    bool HasPersonalFields() const;
    /// The same event without them; one that it must have stays, empty.
    std::string WithoutPersonalFields(const std::string& event) const;
};
