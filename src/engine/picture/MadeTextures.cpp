#include "engine/picture/MadeTextures.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Random.h"

namespace {

float Smooth(float t) {
    return t * t * (3 - 2 * t);
}

/// White, with the opacity that the function gives for a place within -1..1.
template <typename Opacity>
Image WhiteShape(Opacity opacity) {
    constexpr int side = 64;
    Image image(side, side, {255, 255, 255, 0});
    for (int y = 0; y < side; y++)
        for (int x = 0; x < side; x++) {
            const Vector2 place =
                Vector2(static_cast<float>(x - side / 2) + 0.5f, static_cast<float>(y - side / 2) + 0.5f) / (side / 2 - 1);
            image.At(x, y).a = static_cast<uint8_t>(std::lround(255 * Scalar::Clamp01(opacity(place))));
        }
    return image;
}

Image SoftSpot() {
    return WhiteShape([](Vector2 place) { return Smooth(Scalar::Clamp01(1 - place.Length())); });
}
Image Dot() {
    return WhiteShape([](Vector2 place) { return (1 - place.Length()) * 12; });
}
Image Ring() {
    return WhiteShape([](Vector2 place) { return Smooth(Scalar::Clamp01(1 - std::fabs(place.Length() - 0.8f) / 0.18f)); });
}
Image Star() {
    return WhiteShape([](Vector2 place) { return (1 - std::sqrt(std::fabs(place.x)) - std::sqrt(std::fabs(place.y))) * 4; });
}

/// Along a line: bright in its middle, and without an edge.
Image Streak() {
    return WhiteShape([](Vector2 place) {
        const float away = std::fabs(place.y);
        return 0.6f * Smooth(Scalar::Clamp01(1 - away)) + 0.4f * Smooth(Scalar::Clamp01(1 - away * 2));
    });
}

/// Short blades, dark at the root and bright at the tip, each over those before.
std::vector<uint8_t> Turf(int side) {
    std::vector<float> light(size_t(side) * side, 0.3f);
    Random random(5);
    for (int blade = 0; blade < side * side / 9; blade++) {
        float x = random.Fraction(0, side), y = random.Fraction(0, side), lean = random.Fraction(-0.9f, 0.9f),
              bend = random.Fraction(-0.05f, 0.05f);
        const int length = side / 12 + static_cast<int>(random.Fraction(0, side / 14.0f));
        const float tip = random.Fraction(0.55f, 1);
        for (int i = 0; i < length; i++, x += std::sin(lean), y -= std::cos(lean), lean += bend) {
            const float share = static_cast<float>(i) / static_cast<float>(length);
            const int column = (static_cast<int>(x) + side) % side, row = (static_cast<int>(y) + side) % side;
            light[size_t(row) * side + column] = Scalar::Lerp(0.12f, tip, share);
            if (share < 0.6f) light[size_t(row) * side + (column + 1) % side] = Scalar::Lerp(0.08f, tip * 0.9f, share);
        }
    }
    float sum = 0;
    for (float value : light) sum += value;
    const float middle = sum / static_cast<float>(light.size());
    std::vector<uint8_t> bytes;
    for (float value : light) bytes.push_back(static_cast<uint8_t>(std::clamp(127.5f + (value - middle) * 255, 0.0f, 255.0f)));
    return bytes;
}

constexpr int grainSide = 256;

/// Lumps of several sizes, one over the other: so many on a side.
std::vector<float> Lumps(std::initializer_list<int> sizes, uint32_t seed) {
    constexpr int side = grainSide;
    std::vector<float> sum(size_t{side} * side);
    Random random(seed);
    float weight = 1;
    for (int cells : sizes) {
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
    return sum;
}

uint8_t Grey(float value) {
    return static_cast<uint8_t>(std::clamp(127.5f + value * 85, 0.0f, 255.0f));
}

/// In green, turf.
Image Grain() {
    const std::vector<float> lumps = Lumps({8, 16, 32, 64}, 11);
    const std::vector<uint8_t> turf = Turf(grainSide);
    Image image(grainSide, grainSide);
    for (size_t i = 0; i < lumps.size(); i++) image.pixels[i] = {Grey(lumps[i]), turf[i], Grey(lumps[i]), 255};
    return image;
}

/// Leaves as a brush dabs them, bright ones over dark ones.
Image Leaves() {
    constexpr int side = grainSide, count = 900;
    std::vector<float> light(size_t{side} * side);
    Random random(31);
    for (int dab = 0; dab < count; dab++) {
        const int x = random.Whole(0, side), y = random.Whole(0, side), reach = random.Whole(6, 13);
        const float bright = Scalar::Lerp(-0.9f, 0.9f, static_cast<float>(dab) / count) + random.Fraction(-0.5f, 0.5f);
        for (int row = -reach; row <= reach; row++)
            for (int column = -reach; column <= reach; column++) {
                const float away = std::hypot(static_cast<float>(row), static_cast<float>(column)) / static_cast<float>(reach);
                float& there = light[size_t((y + row + side) % side) * side + (x + column + side) % side];
                there = Scalar::Lerp(there, bright - 0.5f * static_cast<float>(row) / static_cast<float>(reach),
                                     Scalar::Clamp01((1 - away) * 4));
            }
    }
    Image image(side, side);
    for (size_t i = 0; i < light.size(); i++) image.pixels[i] = {Grey(light[i]), Grey(light[i]), Grey(light[i]), 255};
    return image;
}

/// Frost in red; in green the cracks of a frozen lake, long ones that split.
Image Ice() {
    constexpr int side = grainSide;
    const std::vector<float> lumps = Lumps({4, 8, 32}, 3);
    Image image(side, side);
    for (size_t i = 0; i < lumps.size(); i++) image.pixels[i] = {Grey(lumps[i]), 0, 0, 255};
    struct Crack {
        float x, y, heading, left;
    };
    Random random(21);
    std::vector<Crack> cracks;
    for (int i = 0; i < 9; i++)
        cracks.push_back(
            {random.Fraction(0, side), random.Fraction(0, side), random.Fraction(0, 2 * Scalar::pi), random.Fraction(90, 190)});
    while (!cracks.empty()) {
        Crack crack = cracks.back();
        cracks.pop_back();
        for (float length = crack.left; crack.left > 0; crack.left--) {
            if (random.Chance(0.07f)) crack.heading += random.Fraction(-0.5f, 0.5f);
            if (crack.left > 30 && random.Chance(0.02f))
                cracks.push_back({crack.x, crack.y, crack.heading + (random.Chance(0.5f) ? 0.8f : -0.8f), crack.left * 0.45f});
            crack.x += std::cos(crack.heading);
            crack.y += std::sin(crack.heading);
            const float strength = std::min(1.0f, 0.35f + crack.left / length);
            for (int row = -1; row <= 2; row++)
                for (int column = -1; column <= 2; column++) {
                    const float x = std::floor(crack.x) + static_cast<float>(column), y = std::floor(crack.y) + static_cast<float>(row);
                    const float away = std::hypot(x - crack.x, y - crack.y);
                    uint8_t& point = image.At((static_cast<int>(x) + 4 * side) % side, (static_cast<int>(y) + 4 * side) % side).g;
                    point = std::max(point, static_cast<uint8_t>(255 * strength * Scalar::Clamp01(1.5f - away)));
                }
        }
    }
    return image;
}

/// Heaps of white balls on a level floor, a quarter of the way round the horizon. How dense they are in red, and how bright in green.
Image Clouds() {
    constexpr int width = 1024, height = 256, count = 13;
    Image image(width, height, {0, 0, 0, 255});
    const auto puff = [&](float x, float y, float radius, float floor) {
        const int reach = static_cast<int>(radius) + 2;
        for (int row = -reach; row <= reach; row++)
            for (int column = -reach; column <= reach; column++) {
                const int line = static_cast<int>(y) + row;
                if (line < 0 || line >= height) continue;
                const Vector2 off{static_cast<float>(column), static_cast<float>(row)};
                const float over = (floor - static_cast<float>(line)) / radius;
                const float there = Scalar::Clamp01((radius - off.Length()) / 2.5f) * Smooth(Scalar::Clamp01(over * 5 + 0.3f));
                const float light =
                    Scalar::Clamp01(0.62f - 0.42f * off.y / radius - 0.22f * off.x / radius) * Scalar::Lerp(0.6f, 1, Scalar::Clamp01(over));
                Color32& pixel = image.At((static_cast<int>(x) + column + width) % width, line);
                pixel.r = static_cast<uint8_t>(std::max(static_cast<float>(pixel.r), 255 * there));
                pixel.g = static_cast<uint8_t>(Scalar::Lerp(pixel.g, 255 * light, there));
            }
    };
    Random random(17);
    for (int cloud = 0; cloud < count; cloud++) {
        const float nearness = static_cast<float>(cloud) / count;  // those that are far stand low, and behind
        const float floor = Scalar::Lerp(232, 70, nearness) + random.Fraction(-8, 8),
                    length = Scalar::Lerp(70, 190, nearness) * random.Fraction(0.7f, 1.2f);
        const float x = static_cast<float>(width * (cloud * 5 % count)) / count + random.Fraction(-25, 25);
        constexpr int puffs = 11;
        for (int i = 0; i < puffs; i++) {
            const float aside = static_cast<float>(i * 4 % puffs) / (puffs - 1) * 2 - 1;
            const float radius = length * 0.19f * (1 - 0.65f * aside * aside) * random.Fraction(0.8f, 1.2f);
            puff(x + aside * length * 0.5f, floor - radius * random.Fraction(0.35f, 0.9f), radius, floor);
        }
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

template <uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha>
Image Pixel() {
    return {1, 1, {red, green, blue, alpha}};
}

constexpr MadeTexture all[] = {
    {"white", 1, 1, Pixel<255, 255, 255, 255>},
    {"black", 1, 1, Pixel<0, 0, 0, 255>},
    {"clear", 1, 1, Pixel<0, 0, 0, 0>},
    {"even", 1, 1, Pixel<128, 128, 255, 255>},
    {"sunny", 1, 1, Pixel<255, 255, 128, 255>},
    {"soft", 64, 64, SoftSpot},
    {"dot", 64, 64, Dot},
    {"ring", 64, 64, Ring},
    {"star", 64, 64, Star},
    {"streak", 64, 64, Streak},
    {"grain", 256, 256, Grain},
    {"leaves", 256, 256, Leaves},
    {"ice", 256, 256, Ice},
    {"clouds", 1024, 256, Clouds},
    {"dimples", 512, 256, Dimples},
};

}  // namespace

const MadeTexture* MadeTexture::Find(std::string_view name) {
    const auto* found = std::ranges::find(all, name, &MadeTexture::name);
    return found == std::end(all) ? nullptr : found;
}
