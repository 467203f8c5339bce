#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"

/// Colours along a line from 0 to 1, blended between the keys and constant beyond them.
class Gradient {
public:
    struct Key {
        float time = 0;
        Color color;
        bool operator==(const Key&) const = default;
    };

    /// White throughout.
    Gradient() : Gradient(std::vector<Key>{{0, Color::white}}) {}
    Gradient(const Color& from, const Color& to) : Gradient(std::vector<Key>{{0, from}, {1, to}}) {}
    /// Keys may come in any order.
    explicit Gradient(std::vector<Key> keys);

    /// Reads "#ff0000 #00ff0080": colours at even distances; "white@0 #ff0000@0.2 clear@1" says where each one lies.
    static std::optional<Gradient> Parse(std::string_view text);

    Color At(float time) const;
    const std::vector<Key>& Keys() const { return keys; }

    bool operator==(const Gradient&) const = default;

private:
    std::vector<Key> keys;
};
