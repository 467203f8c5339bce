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

    /// From a PNG or a JPEG, whichever it is. Nothing when it is damaged, or has more than 8192 pixels a side.
    static std::optional<Image> FromBytes(std::string_view bytes);
    static std::optional<Image> FromPng(std::string_view bytes);
    std::string ToPng() const;
    /// Without its opacity; quality from 1 to 100.
    std::string ToJpeg(int quality = 90) const;
};
