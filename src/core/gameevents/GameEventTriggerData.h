#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/data/Enumeration.h"

namespace ZOGameEvents {

/// Named values that describe one firing of an event, in the order in which they were added.
/// A value of an enumeration is kept as its name.
class GameEventTriggerData {
public:
    using Value = std::variant<std::monostate, bool, int64_t, float, double, std::string>;

    GameEventTriggerData() = default;
    GameEventTriggerData(std::initializer_list<std::pair<std::string_view, int64_t>> numbers) {
        for (const auto& [key, number] : numbers) AddData(key, number);
    }

    /// Replaces an earlier value of the key.
    void AddData(std::string_view key, Value value);
    template <typename T>
    void AddData(std::string_view key, T value) {
        if constexpr (std::is_enum_v<T>) {
            AddData(key, Value(::Name(value)));
        } else if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) {
            AddData(key, Value(static_cast<int64_t>(value)));
        } else {
            AddData(key, Value(std::move(value)));
        }
    }
    bool HasData(std::string_view key) const { return GetData(key) != nullptr; }
    /// Null when the key is missing.
    const Value* GetData(std::string_view key) const;

    /// "itemId:12; isClub:1"
    std::string ToString() const;

    /// A switch reads as 1 or 0, an absent value as an empty text.
    static std::string TextOf(const Value& value);

private:
    std::vector<std::pair<std::string, Value>> rawData;  // few entries: a walk is faster than a map
};

}  // namespace ZOGameEvents
