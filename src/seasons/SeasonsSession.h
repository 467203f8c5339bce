#pragma once

namespace golf {
struct session_state;
}

/// Leaderboards, tiers and the season pass, when a session starts.
namespace SeasonsSession {

void TakeLeaderboards(const golf::session_state& state);
void StartTierStarterKits();
void StartSeason(bool isNewUser);

}  // namespace SeasonsSession
