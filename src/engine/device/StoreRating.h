#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/device/Services.h"

/// The maker's popup that asks for a rating in the store, on systems without a review dialogue of their own.
class RatePopup : public OutsideService {
public:
    using StandIn = class RatePopupStandIn;

    struct Settings {
        int questionLimitPerVersion = 0;
        double minimumActiveSeconds = 0;  // in a session
        int minimumSessionStarts = 0;
        double minimumDaysBetween = 0;
        int minimumPositiveExperiences = 0;
        std::string title, message, cancelText, rateText;
        bool systemPopup = false;
    };
    /// Every member may be empty.
    struct Listener {
        std::function<void()> willAppear, didAppear, willDisappear, didDisappear;
        /// The game draws the popup itself, and calls one of the two with the player's answer.
        std::function<void(std::function<void()> rate, std::function<void()> cancel)> draw;
    };

    virtual void Start(Settings settings, Listener listener) = 0;
    virtual bool CanShow() const = 0;
    virtual bool Show() = 0;
    virtual bool Show(std::string identifier) = 0;
    virtual void SetEnabled(bool on) = 0;
    virtual void ExperienceCompleted() = 0;
    virtual bool IgnoreBackgroundOnce() = 0;
    virtual void SetLogs(bool on) = 0;
};

class RatePopupStandIn final : public RatePopup {
public:
    using Interface = RatePopup;

    bool canShow = true;
    bool asksPlayer = false;  // whoever plays sees where the store would open

    Settings settings;
    bool started = false, enabled = true, showing = false;
    int shown = 0, rated = 0, cancelled = 0, experiences = 0;

    void Start(Settings settings, Listener listener) override;
    bool CanShow() const override { return started && enabled && canShow && !showing; }
    bool Show() override;
    bool Show(std::string) override { return Show(); }
    void SetEnabled(bool on) override { enabled = on; }
    void ExperienceCompleted() override { experiences++; }
    bool IgnoreBackgroundOnce() override { return started; }
    void SetLogs(bool) override {}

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
