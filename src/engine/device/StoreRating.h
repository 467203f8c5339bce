#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/device/Services.h"

/// The maker's popup that asks for a rating in the store, on systems without a review dialogue of their own.
class RatePopup : public OutsideService {
public:
    using StandIn = class RatePopupStandIn;

    struct RateSettings {
        int QuestionLimitPerVersion = 0;
        double MinimumActiveTimePerSession = 0;  // in a session
        int MinimumSessionStarts = 0;
        double MinimumDaysInterval = 0;
        int MinimumPositiveExperiences = 0;
        std::string title, message, laterButton, okButton;
        bool ShouldUseIOSNativePopup = false;
    };
    /// Every member may be empty.
    struct Listener {
        std::function<void()> PopupWillAppearBehaviour, PopupDidAppearBehaviour, PopupWillDisappearBehaviour, PopupDidDisappearBehaviour;
        /// The game draws the popup itself, and calls one of the two with the player's answer.
        std::function<void(std::function<void()> rate, std::function<void()> cancel)> ShowRatePopupBehaviour;
    };

    virtual void StartWithDelegate(RateSettings settings, Listener listener) = 0;
    virtual bool CanShowRatePopup() const = 0;
    virtual bool ShowRatePopup() = 0;
    virtual bool ShowRatePopupWithId(std::string identifier) = 0;
    virtual void SetEnabled(bool on) = 0;
    virtual void ExperienceCompleted() = 0;
    virtual bool RequestIgnoreAppOnBackgroundOnce() = 0;
    virtual void SetLogsEnabled(bool on) = 0;
};

class RatePopupStandIn final : public RatePopup {
public:
    using Interface = RatePopup;

    bool canShow = true;
    bool asksPlayer = false;  // whoever plays sees where the store would open

    RateSettings settings;
    bool started = false, enabled = true, showing = false;
    int shown = 0, rated = 0, cancelled = 0, experiences = 0;

    void StartWithDelegate(RateSettings settings, Listener listener) override;
    bool CanShowRatePopup() const override { return started && enabled && canShow && !showing; }
    bool ShowRatePopup() override;
    bool ShowRatePopupWithId(std::string) override { return ShowRatePopup(); }
    void SetEnabled(bool on) override { enabled = on; }
    void ExperienceCompleted() override { experiences++; }
    bool RequestIgnoreAppOnBackgroundOnce() override { return started; }
    void SetLogsEnabled(bool) override {}

private:
    void Close(int& counter);
    Listener listener;
    std::shared_ptr<bool> life = std::make_shared<bool>();  // the game's popup may answer after this service was replaced
};

/// The system's own review dialogue inside the game. It never tells what the player did.
class InAppReview : public OutsideService {
public:
    using StandIn = class InAppReviewStandIn;

    virtual bool IsInitialized() const = 0;
    virtual void Show() = 0;
    /// Called each time the dialogue has finished.
    virtual void OnReviewed(std::function<void()> call) = 0;
};

class InAppReviewStandIn final : public InAppReview {
public:
    using Interface = InAppReview;

    bool initialized = true;
    float delay = 0;
    int shown = 0;

    bool IsInitialized() const override { return initialized; }
    void Show() override;
    void OnReviewed(std::function<void()> call) override { reviewed = std::move(call); }

private:
    std::function<void()> reviewed;
};
