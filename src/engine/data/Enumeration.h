#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// The value names of one enumeration, in declaration order.
///
/// An enumeration gets its names once, beside it, at namespace level:
///
///     enum class TerrainType { Grass, Sand, Ice = 7 };
///     VALUE_NAMES(TerrainType, Grass, Sand, Ice)
///
/// Then `Name(TerrainType::Sand)` is "Sand" and `Parse<TerrainType>("Sand")` the value.
/// Inside a class that has a `Name` of its own, write `::Name(value)`.
class Enumeration {
public:
    struct Value {
        std::string_view name;
        int64_t number;
    };

    /// `names` is the list as the macro writes it: "Grass, Sand, Ice".
    template <typename T>
    Enumeration(std::string_view typeName, std::string_view names, std::initializer_list<T> values) : typeName(typeName) {
        for (T value : values) Add(names, static_cast<int64_t>(value));
    }

    /// Without its namespace or outer class.
    std::string_view TypeName() const;
    const std::vector<Value>& Values() const { return values; }

    /// The first name with this number; the number itself as text when there is none.
    std::string NameOf(int64_t number) const;
    /// A value's exact name, or the number of one of the values.
    std::optional<int64_t> Find(std::string_view nameOrNumber) const;
    bool Has(int64_t number) const;

private:
    void Add(std::string_view& names, int64_t number);

    std::string_view typeName;
    std::vector<Value> values;
};

#define VALUE_NAMES(Type, ...)                                                \
    inline const ::Enumeration& EnumerationOf(Type) {                         \
        using enum Type;                                                      \
        static const ::Enumeration names(#Type, #__VA_ARGS__, {__VA_ARGS__}); \
        return names;                                                         \
    }

template <typename T>
concept NamedEnumeration = std::is_enum_v<T> && requires(T value) {
    { EnumerationOf(value) } -> std::same_as<const Enumeration&>;
};

template <NamedEnumeration T>
std::string Name(T value) {
    return EnumerationOf(value).NameOf(static_cast<int64_t>(value));
}

/// Case counts. Numbers are read too, when a value has that number.
template <NamedEnumeration T>
std::optional<T> Parse(std::string_view nameOrNumber) {
    std::optional<int64_t> number = EnumerationOf(T{}).Find(nameOrNumber);
    return number ? std::optional(static_cast<T>(*number)) : std::nullopt;
}

template <NamedEnumeration T>
std::vector<T> AllValues() {
    std::vector<T> all;
    for (const Enumeration::Value& value : EnumerationOf(T{}).Values()) all.push_back(static_cast<T>(value.number));
    return all;
}
