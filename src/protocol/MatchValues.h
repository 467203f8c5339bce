#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/math/Vector.h"
#include "protocol/Match.h"

/// How values of a match travel, and how lists of an answer are read safely.
namespace golf {

golf::vector ToWire(const Vector3& value);
/// None when a coordinate is not a number below 10,000: nobody may throw a ball out of the world.
std::optional<Vector3> FromWire(const golf::vector& value);

/// A resting position: three coordinates with two decimals, such as "1.50_0.00_-3.25".
std::string PositionText(const Vector3& position);
/// None when it isn't written exactly so, which goes for a decimal comma, too.
std::optional<Vector3> ParsePositionText(std::string_view text);

/// The sender's game clock in whole milliseconds; a half goes to the even neighbour.
std::uint32_t PacketClock(double seconds);

/// Between ball and flag in course units, cut to hundredths.
double FlagDistance(const Vector3& ball, const Vector3& flag);

}  // namespace golf
