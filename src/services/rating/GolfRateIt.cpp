#include "services/rating/GolfRateIt.h"

#include "config/GeneralValues.h"
#include "core/platform/PluginsUtils.h"
#include "core/text/Translation.h"
#include "engine/storage/Settings.h"
#include "menu/doors/Ads.h"
#include "net/login/LoginDates.h"
#include "services/rating/UIUserRatePopup.h"

REGISTER(GolfRateIt) {
    FIELDS(MinimumPositiveExperiences);
}

namespace {

/// A number that is kept on the device, for this version of the game.
class Kept {
public:
    explicit constexpr Kept(const char* key, bool isForVersion = true) : key(key), isForVersion(isForVersion) {}
    int Get(int otherwise = 0) const { return Settings::Player().GetInt(Key(), otherwise); }
    void Set(int value) const { Settings::Player().SetInt(Key(), value); }

private:
    std::string Key() const { return isForVersion ? key + PluginsUtils::GetVersionString() : key; }
    const char* key;
    bool isForVersion;
};

constexpr Kept numPopupsShownInCurrentVersion("rate_num_shown_version_"), victoriesCounter("rate_victories_counters"),
    dayOfGameOfLastPopup("rate_day_of_game_last_popup"), skipsQuestion("rate_can_skip_intermediate");
constexpr Kept hasEverSeenOnePopup("rate_ever_seen_one", false);

/// Whether the system has a dialogue for reviews.
bool WillUseAndroidInAppReview() {
    constexpr int firstWithReviews = 21;
    return PluginsUtils::GetAndroidApiLevel() >= firstWithReviews;
}

bool IntermediatePopupIsEnabled() {
    return WillUseAndroidInAppReview() ? GeneralValues::GetRateIntermediatePopupIsEnabledAndroidInAppReview()
                                       : GeneralValues::GetRateIntermediatePopupIsEnabledAndroid();
}

}  // namespace

void GolfRateIt::OnWake() {
    Manager::OnWake();
    flow.IncreaseSessionStarts();
    AchievementEvent.Once(this, &GolfRateIt::OnAchievement);
    UIPopupPriorityManager* popups = UIPopupPriorityManager::GetOrCreate(true);
    popups->Watch(*this);
    popups->HomePageCovered.Once(this, &GolfRateIt::OnMainPagePopupShown);
    popups->TurnOf(AutomaticPopup::RateIt).Once(this, &GolfRateIt::ShowPopupOnConditions);
}

void GolfRateIt::OnSessionState(bool isEnabledOnServer) {
    rateIsEnabledOnServer = isEnabledOnServer;
    // Who saw a popup in an older version waits as long as after one in this version.
    if (hasEverSeenOnePopup.Get() && dayOfGameOfLastPopup.Get(-1) < 0) dayOfGameOfLastPopup.Set(LoginDates::DaysSinceFirstLogin);
    if (!WillUseAndroidInAppReview()) Initialize();
}

void GolfRateIt::OnPause(bool paused) {
    lastMatchWasWon = false;
    if (paused) return;
    flow.IncreaseSessionStarts();
    review.reset();  // a dialogue that tells nothing has gone by now
}

void GolfRateIt::OnAchievement(std::string_view event, const ZOGameEvents::GameEventTriggerData& data) {
    if (event == "match_start") lastMatchWasWon = false;
    if (event != "match_end") return;
    const auto* win = data.GetData("win");
    lastMatchWasWon = win && *win == ZOGameEvents::GameEventTriggerData::Value(std::int64_t{1});
    if (lastMatchWasWon) victoriesCounter.Set(victoriesCounter.Get() + 1);
}

// Is it time?

void GolfRateIt::ShowPopupOnConditions() {
    if (!(lastMatchWasWon || forcedCondition) || !rateIsEnabledOnServer || !GeneralValues::GetRateIsEnabled()) return;
    const InAppReviewFlow::Thresholds thresholds{
        .MinimumPositiveExperiences = MinimumPositiveExperiences,
        .MinimumSessionStarts = GeneralValues::GetRateNumMinimumSessionStarts(),
        .MinimumActiveTimePerSession = static_cast<float>(GeneralValues::GetRateMinConnectionTimeSeconds()),
        .QuestionLimitPerVersion = GeneralValues::GetRateMaxPopupsPerVersion(),
        .MinimumDaysInterval = WillUseAndroidInAppReview() ? GeneralValues::GetAndroidInAppReviewMinimumDaysInterval() : 0};
    if (!ConditionsAreMet() || !flow.CanShowRatePopup(thresholds) || !IsServiceReady()) return;
    if (IntermediatePopupIsEnabled() && skipsQuestion.Get() != 1)
        TriggerIntermediatePopup();
    else
        TriggerRatePopup();
}

bool GolfRateIt::ConditionsAreMet() const {
    if (forcedCondition) return true;
    const int interval = GeneralValues::GetRateDaysIntervalBeforeAskingAgain();
    const bool areDaysOver = !hasEverSeenOnePopup.Get() || LoginDates::DaysSinceFirstLogin >= dayOfGameOfLastPopup.Get() + interval;
    const int wins = numPopupsShownInCurrentVersion.Get() == 0 ? GeneralValues::GetRateMinGamesWonSinceStart()
                                                               : GeneralValues::GetRateMinGamesWonSinceLastPopup();
    const IAds* ads = RoomAbove<IAds>();
    return areDaysOver && victoriesCounter.Get() >= wins && !(ads && ads->InterstitialWasShownAfterLastMatch());
}

bool GolfRateIt::IsServiceReady() const {
    return WillUseAndroidInAppReview() ? Services::Get<InAppReview>().IsInitialized() : Services::Get<RatePopup>().CanShowRatePopup();
}

// The questions

void GolfRateIt::TriggerIntermediatePopup() {
    dayOfGameOfLastPopup.Set(LoginDates::DaysSinceFirstLogin);
    hasEverSeenOnePopup.Set(1);
    const auto answer = [self = Ref<GolfRateIt>(this)](bool likesIt) {
        skipsQuestion.Set(likesIt);
        if (!self) return;
        if (likesIt) return self->TriggerRatePopup();
        self->InvalidateRateFlags();
    };
    UIUserRatePopup::SetupAndShow(
        {"", Translation::Text("rate_it_question"), Translation::Text("menu_yes"), Translation::Text("rate_it_not_really")}, answer);
}

void GolfRateIt::TriggerRatePopup() {
    OnPopupShown();  // remembered first: the player may end the game there
    if (!WillUseAndroidInAppReview()) {
        Services::Get<RatePopup>().ShowRatePopup();
        return;
    }
    review = std::make_shared<OutsideScreen>();
    InAppReview& service = Services::Get<InAppReview>();
    service.OnReviewed([self = Ref<GolfRateIt>(this)] {
        if (self) self->review.reset();
    });
    service.Show();
    Start(TakeBackScreen());
}

/// From a dialogue that tells nothing. If it's still up, it covers the game by itself.
Routine GolfRateIt::TakeBackScreen() {
    constexpr float longest = 60;  // seconds
    co_await Seconds(longest);
    review.reset();
}

void GolfRateIt::OnPopupShown() {
    numPopupsShownInCurrentVersion.Set(numPopupsShownInCurrentVersion.Get() + 1);
    hasEverSeenOnePopup.Set(1);
    dayOfGameOfLastPopup.Set(LoginDates::DaysSinceFirstLogin);
    victoriesCounter.Set(0);
    InvalidateRateFlags();
    flow.OnRated();
}

/// On systems without reviews. The service decides nothing that isn't decided here already.
void GolfRateIt::Initialize() {
    RatePopup::Listener listener;
    if (!IntermediatePopupIsEnabled())
        listener.ShowRatePopupBehaviour = [self = Ref<GolfRateIt>(this)](const std::function<void()>& rate,
                                                                         const std::function<void()>& cancel) {
            if (self) self->CustomRatePopupBehaviour(rate, cancel);
        };
    Services::Get<RatePopup>().StartWithDelegate({.QuestionLimitPerVersion = GeneralValues::GetRateMaxPopupsPerVersion(),
                                                  .title = Translation::Text("rateit_descr"),
                                                  .message = Translation::Text("rateit_invite"),
                                                  .laterButton = Translation::Text("rateit_later"),
                                                  .okButton = Translation::Text("rateit_ok")},
                                                 listener);
}

void GolfRateIt::CustomRatePopupBehaviour(std::function<void()> rate, std::function<void()> cancel) {
    UIUserRatePopup::SetupAndShow({Translation::Text("rateit_descr"), Translation::Text("rateit_invite"), Translation::Text("rateit_ok"),
                                   Translation::Text("rateit_later")},
                                  [rate = std::move(rate), cancel = std::move(cancel)](bool agrees) { agrees ? rate() : cancel(); });
}
