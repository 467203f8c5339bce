#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "core/gameevents/AchievementEvent.h"
#include "core/scene/Manager.h"
#include "engine/device/StoreRating.h"
#include "menu/UIPopupPriorityManager.h"
#include "net/heartbeat/OutsideScreen.h"
#include "services/rating/InAppReviewFlow.h"

/// Asks the player to rate the game in the store, at a good moment: on the home page after a won match, with enough of them won before.
///
/// Newer systems have a dialogue of their own for it. On the others the maker's service is asked, and the game draws the popup.
class GolfRateIt final : public Manager<GolfRateIt>, public INativePopup {
public:
    void OnSessionState(bool isEnabledOnServer);
    /// For developers: the player is asked at the next chance, whatever he has won. The limits for a version and a session still hold.
    void ForceCondition() { forcedCondition = true; }
    void ResetRating() { flow.ResetRating(); }
    /// How often something must have gone well before the player is asked, besides his matches. The game asks for none.
    int MinimumPositiveExperiences = 0;
    void ExperienceCompleted() { flow.ExperienceCompleted(); }
    /// The system's dialogue is up. The game's own popup is none of those.
    bool IsShowingNativePopup() const override { return review != nullptr; }

    void OnWake() override;
    void OnPause(bool paused) override;

private:
    void OnAchievement(std::string_view event, const ZOGameEvents::GameEventTriggerData& data);
    void OnMainPagePopupShown() { lastMatchWasWon = false; }
    void ShowPopupOnConditions();
    bool ConditionsAreMet() const;
    bool IsServiceReady() const;
    void Initialize();
    void TriggerIntermediatePopup();
    void TriggerRatePopup();
    Routine TakeBackScreen();
    void CustomRatePopupBehaviour(std::function<void()> rate, std::function<void()> cancel);
    void OnPopupShown();
    void InvalidateRateFlags() { forcedCondition = lastMatchWasWon = false; }

    InAppReviewFlow flow;
    std::shared_ptr<OutsideScreen> review;  // while the system's dialogue has the screen
    bool rateIsEnabledOnServer = false;
    bool lastMatchWasWon = false;  // and nothing has happened since
    bool forcedCondition = false;
};
