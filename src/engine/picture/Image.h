#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"

/// Pixels in memory: rows from the top, straight opacity.
struct Image {
    int width = 0, height = 0;
    std::vector<Color32> pixels;

    Image() = default;
    Image(int width, int height, Color32 fill = {0, 0, 0, 0}) : width(width), height(height), pixels(size_t(width) * height, fill) {}

    Color32& At(int x, int y) { return pixels[size_t(y) * width + x]; }
    const Color32& At(int x, int y) const { return pixels[size_t(y) * width + x]; }

    /// Nothing when the bytes are no whole PNG, or one of more than 8192 pixels a side.
    static std::optional<Image> FromPng(std::string_view bytes);
    std::string ToPng() const;
};
