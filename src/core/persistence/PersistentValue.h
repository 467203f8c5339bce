#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

namespace Corvalen::Persistence {

using Bytes = std::vector<uint8_t>;

/// What can be stored under a key.
using PersistentValue = std::variant<std::monostate, bool, int64_t, double, std::string, Bytes>;

template <typename T>
concept Persistent = std::same_as<T, bool> || std::same_as<T, std::string> || std::same_as<T, Bytes> || std::floating_point<T> ||
    (std::integral<T> && (std::signed_integral<T> || sizeof(T) < sizeof(int64_t)));

/// A whole number or a fraction; nothing when the text is neither.
PersistentValue ReadNumber(std::string_view text);

template <Persistent T>
PersistentValue ToPersistentValue(const T& value) {
    if constexpr (std::same_as<T, bool> || !std::is_arithmetic_v<T>)
        return value;
    else if constexpr (std::integral<T>)
        return static_cast<int64_t>(value);
    else
        return static_cast<double>(value);
}

/// Nothing when the value is of another type or doesn't fit. Whole numbers read as any number type.
/// With `readsTexts` a text that holds a number reads as that number.
template <Persistent T>
std::optional<T> FromPersistentValue(const PersistentValue& value, bool readsTexts = false) {
    if constexpr (std::same_as<T, bool> || !std::is_arithmetic_v<T>) {
        if (const T* same = std::get_if<T>(&value)) return *same;
    } else {
        const std::string* text = readsTexts ? std::get_if<std::string>(&value) : nullptr;
        if (text) return FromPersistentValue<T>(ReadNumber(*text));
        const auto* whole = std::get_if<int64_t>(&value);
        if constexpr (std::integral<T>) {
            if (whole && static_cast<int64_t>(static_cast<T>(*whole)) == *whole) return static_cast<T>(*whole);
        } else {
            if (whole) return static_cast<T>(*whole);
            if (const double* fraction = std::get_if<double>(&value)) return static_cast<T>(*fraction);
        }
    }
    return std::nullopt;
}

}  // namespace Corvalen::Persistence
