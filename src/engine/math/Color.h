#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/math/Scalar.h"

/// Red, green, blue and opacity, each 0..1.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static const Color white, black, clear;

    constexpr bool operator==(const Color&) const = default;
    constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    static constexpr Color Lerp(const Color& from, const Color& to, float t) {
        return {Scalar::Lerp(from.r, to.r, t), Scalar::Lerp(from.g, to.g, t), Scalar::Lerp(from.b, to.b, t), Scalar::Lerp(from.a, to.a, t)};
    }

    /// Reads "#RGB", "#RGBA", "#RRGGBB" and "#RRGGBBAA", and names such as "white".
    static std::optional<Color> Parse(std::string_view text);
    /// From now on this name stands for the colour, also where a built-in one has it.
    static void Define(std::string name, const Color& color);
    /// "RRGGBB", each part cut to a whole number.
    std::string ToHex() const;
    std::string ToHexWithAlpha() const;
};

inline constexpr Color Color::white{1, 1, 1, 1}, Color::black{0, 0, 0, 1}, Color::clear{0, 0, 0, 0};

struct Color32 {
    uint8_t r = 255, g = 255, b = 255, a = 255;
    constexpr bool operator==(const Color32&) const = default;
    constexpr operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }
};

/// Each part held within 0..1 and rounded.
constexpr Color32 ToColor32(const Color& color) {
    auto part = [](float value) { return static_cast<uint8_t>(Scalar::Clamp01(value) * 255 + 0.5f); };
    return {part(color.r), part(color.g), part(color.b), part(color.a)};
}
