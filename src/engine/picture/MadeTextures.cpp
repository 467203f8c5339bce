#include "engine/picture/MadeTextures.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Random.h"

namespace {

float Smooth(float t) {
    return t * t * (3 - 2 * t);
}

Image SoftSpot() {
    constexpr int side = 64;
    Image image(side, side, {255, 255, 255, 0});
    for (int y = 0; y < side; y++)
        for (int x = 0; x < side; x++) {
            float away =
                Vector2(static_cast<float>(x - side / 2) + 0.5f, static_cast<float>(y - side / 2) + 0.5f).Length() / (side / 2 - 1);
            image.At(x, y).a = static_cast<uint8_t>(std::lround(255 * Smooth(Scalar::Clamp01(1 - away))));
        }
    return image;
}

/// Lumps of four sizes, one over the other.
Image Grain() {
    constexpr int side = 128;
    std::vector<float> sum(size_t{side} * side);
    Random random(11);
    float weight = 1;
    for (int cells : {8, 16, 32, 64}) {
        std::vector<float> lumps;
        for (int i = 0; i < cells * cells; i++) lumps.push_back(random.Fraction(-1, 1));
        auto at = [&](int column, int row) { return lumps[static_cast<size_t>(row % cells * cells + column % cells)]; };
        const int size = side / cells;
        for (int y = 0; y < side; y++)
            for (int x = 0; x < side; x++) {
                int column = x / size, row = y / size;
                float u = Smooth(static_cast<float>(x % size) / static_cast<float>(size)),
                      v = Smooth(static_cast<float>(y % size) / static_cast<float>(size));
                float upper = Scalar::Lerp(at(column, row), at(column + 1, row), u),
                      lower = Scalar::Lerp(at(column, row + 1), at(column + 1, row + 1), u);
                sum[static_cast<size_t>(y * side + x)] += weight * Scalar::Lerp(upper, lower, v);
            }
        weight *= 0.7f;
    }
    Image image(side, side);
    for (size_t i = 0; i < sum.size(); i++) {
        auto grey = static_cast<uint8_t>(std::clamp(127.5f + sum[i] * 85, 0.0f, 255.0f));
        image.pixels[i] = {grey, grey, grey, 255};
    }
    return image;
}

/// Slopes eastwards in red and southwards in green, for a picture that goes once round a ball.
Image Dimples() {
    constexpr int width = 512, height = 256, count = 336;
    constexpr float radius = 0.088f, steepness = 0.42f, goldenTurn = 2.39996323f;
    auto dimple = [](int i) {  // evenly spread, from the upper pole to the lower one
        float y = 1 - 2 * (static_cast<float>(i) + 0.5f) / count, around = std::sqrt(1 - y * y), turn = goldenTurn * static_cast<float>(i);
        return Vector3(std::sin(turn) * around, y, std::cos(turn) * around);
    };
    Image image(width, height, {128, 128, 255, 255});
    for (int row = 0; row < height; row++)
        for (int column = 0; column < width; column++) {
            float tilt = Scalar::pi * (static_cast<float>(row) + 0.5f) / height,
                  turn = 2 * Scalar::pi * (static_cast<float>(column) + 0.5f) / width;
            Vector3 place{std::sin(tilt) * std::sin(turn), std::cos(tilt), std::sin(tilt) * std::cos(turn)};
            Vector3 east{std::cos(turn), 0, -std::sin(turn)}, south = Vector3::Cross(east, place);
            int first = static_cast<int>((1 - place.y - radius) * count / 2) - 1,
                last = static_cast<int>((1 - place.y + radius) * count / 2) + 1;
            for (int i = std::max(0, first); i <= std::min(count - 1, last); i++) {
                Vector3 inwards = dimple(i) - place;
                float away = inwards.Length() / radius;
                if (away >= 1 || away <= 0) continue;
                Vector3 slope = inwards.Normalized() * (steepness * std::sin(away * Scalar::pi));
                image.At(column, row) = {static_cast<uint8_t>(128 + 127 * Vector3::Dot(slope, east)),
                                         static_cast<uint8_t>(128 + 127 * Vector3::Dot(slope, south)), 255, 255};
            }
        }
    return image;
}

}  // namespace

std::optional<Image> MadeTexture(std::string_view name) {
    if (name == "white") return Image(1, 1, {255, 255, 255, 255});
    if (name == "black") return Image(1, 1, {0, 0, 0, 255});
    if (name == "clear") return Image(1, 1, {0, 0, 0, 0});
    if (name == "even") return Image(1, 1, {128, 128, 255, 255});
    if (name == "soft") return SoftSpot();
    if (name == "grain") return Grain();
    if (name == "dimples") return Dimples();
    return std::nullopt;
}
