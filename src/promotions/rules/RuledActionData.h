#pragma once

#include <string>

#include "engine/data/Enumeration.h"

/// Facts that rules ask for and nobody else keeps. Each is counted twice: for the device, whoever plays, and for the present player.
/// Kept in the settings.
class RuledActionData {
public:
    enum class CounterType { WinStreak, LoseStreak, PlayedMatches, WatchedVideoAds, OpenedTimedChests, TotalPlaytimeSeconds };

    // Of this run of the game
    std::string CurrentPurchasedProductID;  // the last one that was bought
    int LastUpgradedClubID = 0;

    RuledActionData();

    float GetCounter(CounterType type, bool onlyCurrentUser) const;
    void AddToCounter(CounterType type, float delta);
    void ResetCounter(CounterType type);
    /// Since the game was started on this device for the first time.
    static int64_t SecondsFromInstallation();

    void OnSessionState(const std::string& userId);
    /// Won means first. The tutorial's matches count for the streaks alone.
    void OnMatchEnded(bool won, bool isInTutorial);
    /// Adds what was played since the last time.
    void UpdateSessionsSeconds();
    /// What lies behind isn't counted.
    void SkipPlaytime();

private:
    static std::string KeyOf(CounterType type, const std::string& user);
    void Set(CounterType type, float ofPlayer, float ofDevice) const;

    std::string currentUserId;  // empty before the first session: then only the device counts
    double lastRecordedSessionSeconds;
};
using RuleCounter = RuledActionData::CounterType;
VALUE_NAMES(RuleCounter, WinStreak, LoseStreak, PlayedMatches, WatchedVideoAds, OpenedTimedChests, TotalPlaytimeSeconds)
