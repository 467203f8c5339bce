#pragma once

namespace golf {
struct session_state;
}

/// Missions, achievements, badges and collections, when a session starts.
namespace ProgressionSession {

void InitializeBadges();
void TakeAchievements(const golf::session_state& state);
void StartMissions(bool isNewUser);
void StartCollections(bool isNewUser);

}  // namespace ProgressionSession
