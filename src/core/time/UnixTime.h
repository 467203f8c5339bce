#pragma once

#include <cstdint>

#include "engine/data/Dates.h"

namespace Orv_ServicesUtils {

/// Time stamps of the game's own records. A date counts as it reads, whatever its kind: callers pass local time throughout.
class UnixTimeStampUtil {
public:
    static double ConvertToSeconds(const DateTime& dateTime);
    /// To the nearest second, a half to the even one.
    static int64_t ConvertToLongSeconds(const DateTime& dateTime);
    /// In milliseconds.
    static double Convert(const DateTime& dateTime);
    static DateTime ConvertFromSeconds(double timeStampSeconds);
};

}  // namespace Orv_ServicesUtils

namespace Corvalen::Core {

/// Time stamps that mean the same moment everywhere: a date is converted to UTC by its kind.
class UnixTimeHelper {
public:
    /// An unspecified date counts as local, with a warning.
    static double ToUnixTimestamp(const DateTime& dateTime);
    static double Now();
    static DateTime ToDateTime(double unixTimestamp, DateKind kind);
};

}  // namespace Corvalen::Core
