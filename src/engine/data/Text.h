#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>

/// One value to be written into a text.
struct TextArgument {
    enum Kind : uint8_t { Whole, Unsigned, Fraction, Single, Switch, Words } kind;
    union {
        int64_t whole;
        uint64_t natural;
        double fraction;
        float single;
        bool on;
        std::string_view words;
    };

    TextArgument(bool value) : kind(Switch), on(value) {}
    TextArgument(float value) : kind(Single), single(value) {}
    TextArgument(double value) : kind(Fraction), fraction(value) {}
    TextArgument(const char* value) : kind(Words), words(value ? value : "(none)") {}
    TextArgument(std::string_view value) : kind(Words), words(value) {}
    TextArgument(const std::string& value) : kind(Words), words(value) {}
    template <std::signed_integral T>
    TextArgument(T value) : kind(Whole), whole(value) {}
    template <std::unsigned_integral T>
    TextArgument(T value) : kind(Unsigned), natural(value) {}
    template <typename T>
    requires std::is_enum_v<T> TextArgument(T value) : kind(Whole), whole(static_cast<int64_t>(value)) {}
};

std::string FormatText(std::string_view format, std::initializer_list<TextArgument> arguments);

/// "{}" and "{:.2f}" stand for the arguments in turn. A format that doesn't fit its arguments comes back as it is.
template <typename... Args>
std::string Format(std::string_view format, const Args&... arguments) {
    return FormatText(format, {TextArgument(arguments)...});
}
