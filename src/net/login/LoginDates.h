#pragma once

/// How long the player has been around.
class LoginDates {
public:
    /// Whole days; 0 before the first session.
    static inline int DaysSinceFirstLogin = 0;

    /// With every full session start.
    static void OnSessionState();
};
