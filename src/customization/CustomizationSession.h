#pragma once

namespace golf {
struct session_state;
}

/// Clubs, ball skins, trails and hole effects, when a session starts.
namespace CustomizationSession {

inline void TakeEquippedItems(const golf::session_state& /*state*/, bool /*isNewUser*/) {}
inline void InitializeClubs() {}
/// What the player owns.
inline void TakePlayerData(const golf::session_state& /*state*/) {}
/// Builds the customize page while something else covers the screen.
inline void PreparePage() {}

}  // namespace CustomizationSession
