#include "engine/math/Color.h"

#include <map>
#include <utility>

namespace {

constexpr std::pair<std::string_view, Color> names[] = {
    {"white", {1, 1, 1, 1}}, {"black", {0, 0, 0, 1}}, {"clear", {0, 0, 0, 0}},   {"red", {1, 0, 0, 1}},    {"green", {0, 1, 0, 1}},
    {"blue", {0, 0, 1, 1}},  {"cyan", {0, 1, 1, 1}},  {"magenta", {1, 0, 1, 1}}, {"yellow", {1, 1, 0, 1}}, {"grey", {0.5f, 0.5f, 0.5f, 1}},
};

std::map<std::string, Color, std::less<>>& Defined() {
    static std::map<std::string, Color, std::less<>> defined;
    return defined;
}

int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    c |= 0x20;
    return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}

void AppendHex(std::string& text, float part) {
    constexpr char digits[] = "0123456789ABCDEF";
    int whole = part > 0 ? static_cast<int>(Scalar::Clamp01(part) * 255) : 0;
    text += digits[whole / 16];
    text += digits[whole % 16];
}

}  // namespace

std::optional<Color> Color::Parse(std::string_view text) {
    if (!text.starts_with('#')) {
        if (auto found = Defined().find(text); found != Defined().end()) return found->second;
        for (const auto& [name, color] : names)
            if (name == text) return color;
        return std::nullopt;
    }
    text.remove_prefix(1);
    size_t digitsEach = text.size() <= 4 ? 1 : 2, parts = text.size() / digitsEach;
    if (text.size() % digitsEach != 0 || parts < 3 || parts > 4) return std::nullopt;

    float values[4] = {1, 1, 1, 1};
    for (size_t i = 0; i < parts; i++) {
        int high = HexDigit(text[i * digitsEach]), low = HexDigit(text[i * digitsEach + digitsEach - 1]);
        if (high < 0 || low < 0) return std::nullopt;
        values[i] = static_cast<float>(high * 16 + low) / 255;
    }
    return Color{values[0], values[1], values[2], values[3]};
}

void Color::Define(std::string name, const Color& color) {
    Defined()[std::move(name)] = color;
}

std::string Color::ToHex() const {
    std::string text;
    for (float part : {r, g, b}) AppendHex(text, part);
    return text;
}

std::string Color::ToHexWithAlpha() const {
    std::string text = ToHex();
    AppendHex(text, a);
    return text;
}
