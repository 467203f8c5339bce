#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "bots/MonkeyRecord.h"

/// Recorded shots as text, short and quick to read. Records are parted by ";", shots by blanks. A record begins with its spawn point:
///
///     1 0.3,0.1,-2,12.5,0.62 1.04,0.1,30.2,350,0.2/3,0,0.41,1;
///
/// A shot is where the ball lies (three numbers), the direction in degrees from the z axis towards the x axis, and the force. After "/"
/// stands the place that watches obstacles, and for each of them its number, where it is in its round, and whether it goes forwards.
namespace ShotText {

std::string Write(const std::vector<MonkeyRecord>& records);
/// What can't be read is left out, with a warning that names the source.
std::vector<MonkeyRecord> Read(std::string_view text, std::string_view source);

/// A shootout's record has one shot; before it stand the distance from the flag, the resting place and the power level of the club.
std::string Write(const std::vector<MonkeyRecordShootout>& records);
std::vector<MonkeyRecordShootout> ReadShootouts(std::string_view text, std::string_view source);

/// As it will be read again, so that what is tested is what is played.
MonkeyShot Rounded(const MonkeyShot& shot);

}  // namespace ShotText
