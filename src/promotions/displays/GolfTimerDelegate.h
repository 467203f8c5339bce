#pragma once

#include <cstdint>
#include <string>

namespace GolfTimerDelegate {

/// "1w 2d 5h ", "2h 0m 40s": at most so many units, the largest first. Minutes never stand beside weeks, seconds never beside days.
std::string GetTimeLeftString(int64_t seconds, int numberOfDateComponents);

}  // namespace GolfTimerDelegate
