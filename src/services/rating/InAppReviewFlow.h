#pragma once

/// Whether the player may be asked to rate this version of the game: not too early, not too often. Keeps count on the device.
class InAppReviewFlow {
public:
    struct Thresholds {
        int MinimumPositiveExperiences = 0;  // since the player was asked last
        int MinimumSessionStarts = 0;
        float MinimumActiveTimePerSession = 0;  // seconds
        int QuestionLimitPerVersion = 0;
        int MinimumDaysInterval = 0;
    };

    /// The game has started, or come back to the front. The counts of an older version are forgotten.
    void IncreaseSessionStarts();
    bool CanShowRatePopup(const Thresholds& thresholds) const;
    /// Something went well for the player.
    void ExperienceCompleted();
    void OnRated();
    /// For developers: as if nobody had been asked yet.
    void ResetRating();

private:
    double sessionStartedTimeStamp = 0;  // native time
    bool shownPopUpInSession = false;
};
