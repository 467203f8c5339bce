#include "core/time/UnixTime.h"

#include "engine/data/Log.h"
#include "engine/math/Scalar.h"

namespace Orv_ServicesUtils {

double UnixTimeStampUtil::ConvertToSeconds(const DateTime& dateTime) {
    return dateTime.UnixSeconds();
}
int64_t UnixTimeStampUtil::ConvertToLongSeconds(const DateTime& dateTime) {
    return static_cast<int64_t>(Scalar::RoundHalfToEven(ConvertToSeconds(dateTime)));
}
double UnixTimeStampUtil::Convert(const DateTime& dateTime) {
    return ConvertToSeconds(dateTime) * 1000;
}
DateTime UnixTimeStampUtil::ConvertFromSeconds(double timeStampSeconds) {
    return DateTime::FromUnixSeconds(timeStampSeconds);
}

}  // namespace Orv_ServicesUtils

namespace Corvalen::Core {

double UnixTimeHelper::ToUnixTimestamp(const DateTime& dateTime) {
    if (dateTime.kind == DateKind::Unspecified)
        Log::Warning("Possible wrong conversion to Unix Timestamp due to unknown DateTimeKind: Unspecified");
    return dateTime.ToUtc().UnixSeconds();
}

double UnixTimeHelper::Now() {
    return ToUnixTimestamp(DateTime::UtcNow());
}

DateTime UnixTimeHelper::ToDateTime(double unixTimestamp, DateKind kind) {
    DateTime utc = DateTime::FromUnixSeconds(unixTimestamp);
    switch (kind) {
        case DateKind::Local: return utc.ToLocal();
        case DateKind::Utc:
        case DateKind::Unspecified: return utc;
    }
    Log::Warning("Possible wrong conversion from Unix Timestamp due to unknown DateTimeKind: {}", kind);
    return utc;
}

}  // namespace Corvalen::Core
