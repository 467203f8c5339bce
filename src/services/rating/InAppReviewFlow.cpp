#include "services/rating/InAppReviewFlow.h"

#include <algorithm>

#include "core/platform/PluginsUtils.h"
#include "engine/data/Numbers.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"

namespace {

constexpr const char* experiences = "InAppReview_CurrentPositiveExperiences";
constexpr const char* starts = "InAppReview_CurrentSessionStarts";
constexpr const char* shown = "InAppReview_CurrentShownPopUps";
constexpr const char* lastTime = "InAppReview_LastPopUpTimestamp";
constexpr const char* version = "InAppReview_Version";

}  // namespace

void InAppReviewFlow::IncreaseSessionStarts() {
    Settings& settings = Settings::Player();
    if (settings.GetText(version) != PluginsUtils::GetVersionString()) {
        for (const char* count : {experiences, starts, shown}) settings.SetFloat(count, 0);
        settings.SetText(lastTime, "0");
        settings.SetText(version, PluginsUtils::GetVersionString());
    }
    settings.SetFloat(starts, settings.GetFloat(starts) + 1);
    shownPopUpInSession = false;
    sessionStartedTimeStamp = NativeTime::Now();
}

bool InAppReviewFlow::CanShowRatePopup(const Thresholds& thresholds) const {
    constexpr double secondsOfDay = 86400;
    const Settings& settings = Settings::Player();
    if (shownPopUpInSession || settings.GetFloat(shown) >= static_cast<float>(thresholds.QuestionLimitPerVersion)) return false;
    if (NativeTime::Now() - sessionStartedTimeStamp < thresholds.MinimumActiveTimePerSession) return false;
    if (settings.GetFloat(starts) < static_cast<float>(thresholds.MinimumSessionStarts)) return false;
    const float wanted = static_cast<float>(thresholds.MinimumPositiveExperiences);
    if (settings.GetFloat(shown) < 1) return settings.GetFloat(experiences) >= wanted;
    if (settings.GetFloat(experiences) < std::min(wanted, 1.0f)) return false;  // one is enough to ask again
    const double last = Numbers::ParseFraction(settings.GetText(lastTime)).value_or(0);
    return static_cast<double>(WallClock::UnixSeconds()) - last >= thresholds.MinimumDaysInterval * secondsOfDay;
}

void InAppReviewFlow::ExperienceCompleted() {
    Settings::Player().SetFloat(experiences, Settings::Player().GetFloat(experiences) + 1);
}

void InAppReviewFlow::ResetRating() {
    Settings::Player().SetText(lastTime, "0");
    Settings::Player().SetFloat(shown, 0);
    shownPopUpInSession = false;
}

void InAppReviewFlow::OnRated() {
    Settings& settings = Settings::Player();
    settings.SetText(lastTime, std::to_string(WallClock::UnixSeconds()));
    settings.SetFloat(shown, settings.GetFloat(shown) + 1);
    settings.SetFloat(experiences, 0);
    shownPopUpInSession = true;
}
