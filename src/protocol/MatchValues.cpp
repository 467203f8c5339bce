#include "protocol/MatchValues.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Numbers.h"
#include "engine/data/TextParts.h"

namespace golf {

golf::vector ToWire(const Vector3& value) {
    return {.x = value.x, .y = value.y, .z = value.z};
}

namespace {

/// No course reaches farther, and no ball is faster. What isn't finite never passes.
std::optional<Vector3> Plausible(const Vector3& value) {
    constexpr float farthest = 10'000;
    for (float coordinate : {value.x, value.y, value.z})
        if (!(std::fabs(coordinate) < farthest)) return std::nullopt;
    return value;
}

}  // namespace

std::optional<Vector3> FromWire(const golf::vector& value) {
    return Plausible({static_cast<float>(value.x), static_cast<float>(value.y), static_cast<float>(value.z)});
}

std::string PositionText(const Vector3& position) {
    return Numbers::Fixed(position.x, 2) + "_" + Numbers::Fixed(position.y, 2) + "_" + Numbers::Fixed(position.z, 2);
}

std::optional<Vector3> ParsePositionText(std::string_view text) {
    const auto next = [&text] { return Numbers::ParseSingle(TextParts::Take(text, "_")); };
    const auto x = next(), y = next(), z = next();
    return x && y && z && text.empty() ? Plausible({*x, *y, *z}) : std::nullopt;
}

std::uint32_t PacketClock(double seconds) {
    return static_cast<std::uint32_t>(std::max(0.0, std::nearbyint(seconds * 1000)));
}

double FlagDistance(const Vector3& ball, const Vector3& flag) {
    return std::trunc((ball - flag).Length() * 100) * 0.01;
}

}  // namespace golf
