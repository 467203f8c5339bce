#pragma once

namespace golf {
struct session_state;
}

/// Missions, achievements, badges and collections, when a session starts.
namespace ProgressionSession {

inline void InitializeBadges() {}
inline void TakeAchievements(const golf::session_state& /*state*/) {}
inline void StartMissions(bool /*isNewUser*/) {}
void StartCollections(bool isNewUser);

}  // namespace ProgressionSession
