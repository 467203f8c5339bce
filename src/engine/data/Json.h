#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct JsonLimits {
    size_t bytes = 64 << 20;
    int depth = 200;
};

struct JsonForm {
    int indent = -1;                   // blanks for each level; everything on one line when negative
    bool ascii = false;                // everything outside ASCII as \u and four digits
    bool plainWholeFractions = false;  // 3.0 as 3; otherwise a fraction stays one when it is read again
};

/// A JSON value. Members keep their order; 3, 3.0 and "3" are three different values.
///
/// Reading is lenient: a missing member, or one of another kind, reads as null or as the fallback that the caller gives.
class Json {
public:
    enum class Kind : uint8_t { Null, Switch, Whole, Fraction, Text, List, Object };
    struct Member;

    Json();
    Json(std::nullptr_t) : Json() {}
    Json(std::same_as<bool> auto value) : value(value) {}
    template <std::integral T>
    requires(!std::same_as<T, bool>) Json(T number) {
        if constexpr (std::unsigned_integral<T> && sizeof(T) == 8)
            SetNatural(number);
        else
            value = static_cast<int64_t>(number);
    }
    Json(double number) : value(number) {}
    /// Takes over the number as it reads: 0.1f becomes 0.1.
    Json(float number);
    Json(const char* text) : value(std::string(text)) {}
    Json(std::string_view text) : value(std::string(text)) {}
    Json(std::string text) : value(std::move(text)) {}
    Json(const Json&);
    Json(Json&&) noexcept;
    Json& operator=(const Json&);
    Json& operator=(Json&&) noexcept;
    ~Json();

    static Json List(std::initializer_list<Json> items = {});
    static Json Object(std::initializer_list<Member> members = {});

    /// Nothing on a mistake; `fault` then says which, and in which line. Of a member given twice the last value stays.
    static std::optional<Json> Parse(std::string_view text, std::string* fault = nullptr, const JsonLimits& limits = {});
    std::string Write(const JsonForm& form = {}) const;

    Kind GetKind() const;
    bool IsNull() const { return GetKind() == Kind::Null; }
    bool IsText() const { return GetKind() == Kind::Text; }
    bool IsList() const { return GetKind() == Kind::List; }
    bool IsObject() const { return GetKind() == Kind::Object; }
    bool IsNumber() const { return GetKind() == Kind::Whole || GetKind() == Kind::Fraction; }

    bool AsSwitch(bool fallback = false) const;
    /// A fraction is cut; a number that doesn't fit gives the fallback.
    int64_t AsWhole(int64_t fallback = 0) const;
    int AsInt(int fallback = 0) const;
    uint64_t AsNatural(uint64_t fallback = 0) const;
    double AsNumber(double fallback = 0) const;
    const std::string& AsText() const;  // empty when this is no text
    std::string AsText(std::string_view fallback) const;

    /// Of a list or an object; otherwise 0.
    size_t Size() const;
    /// Empty unless this is a list, or an object.
    const std::vector<Json>& Items() const;
    const std::vector<Member>& Members() const;
    std::vector<Json>& Items();      // makes a null a list
    std::vector<Member>& Members();  // makes a null an object

    /// Null when there is no such member or item.
    const Json& operator[](std::string_view name) const;
    const Json& operator[](size_t index) const;
    const Json* Find(std::string_view name) const;
    bool Has(std::string_view name) const { return Find(name) != nullptr; }

    /// Replaces the member in its place or adds it at the end; makes a null an object.
    Json& Set(std::string_view name, Json member);
    bool Remove(std::string_view name);
    /// Adds an item at the end; makes a null a list.
    Json& Add(Json item);

    bool operator==(const Json&) const;

private:
    void SetNatural(uint64_t number);

    // Whole numbers above the signed range are the only ones kept unsigned.
    std::variant<std::monostate, bool, int64_t, uint64_t, double, std::string, std::vector<Json>, std::vector<Member>> value;
};

struct Json::Member {
    std::string name;
    Json value;
    bool operator==(const Member&) const = default;
};
