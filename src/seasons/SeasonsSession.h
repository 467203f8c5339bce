#pragma once

namespace golf {
struct session_state;
}

/// Leaderboards, tiers and the season pass, when a session starts.
namespace SeasonsSession {

inline void TakeLeaderboards(const golf::session_state& /*state*/) {}
void StartTierStarterKits();
inline void StartSeason(bool /*isNewUser*/) {}

}  // namespace SeasonsSession
