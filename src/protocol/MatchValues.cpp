#include "protocol/MatchValues.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Numbers.h"

namespace golf {

golf::vector ToWire(const Vector3& value) {
    return {.x = value.x, .y = value.y, .z = value.z};
}

std::optional<Vector3> FromWire(const golf::vector& value) {
    Vector3 narrowed(static_cast<float>(value.x), static_cast<float>(value.y), static_cast<float>(value.z));
    if (!std::isfinite(narrowed.x) || !std::isfinite(narrowed.y) || !std::isfinite(narrowed.z)) return std::nullopt;
    return narrowed;
}

std::string PositionText(const Vector3& position) {
    return Numbers::Fixed(position.x, 2) + "_" + Numbers::Fixed(position.y, 2) + "_" + Numbers::Fixed(position.z, 2);
}

std::optional<Vector3> ParsePositionText(std::string_view text) {
    float coordinates[3];
    for (float& coordinate : coordinates) {
        size_t end = std::min(text.find('_'), text.size());
        std::string number(text.substr(0, end));
        std::ranges::replace(number, ',', '.');
        auto parsed = Numbers::ParseSingle(number);
        if (!parsed || !std::isfinite(*parsed)) return std::nullopt;
        coordinate = *parsed;
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return Vector3(coordinates[0], coordinates[1], coordinates[2]);
}

std::uint32_t PacketClock(double seconds) {
    return static_cast<std::uint32_t>(std::max(0.0, std::nearbyint(seconds * 1000)));
}

double FlagDistance(const Vector3& ball, const Vector3& flag) {
    return std::trunc((ball - flag).Length() * 100) * 0.01;
}

}  // namespace golf
