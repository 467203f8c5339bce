#pragma once

namespace golf {
struct session_state;
}

/// Clubs, ball skins, trails and hole effects, when a session starts.
namespace CustomizationSession {

/// Another player wears other things than what the server was told last.
void ForgetWhatWasTold();
/// Empty ones: the player's data brings their cards and levels afterwards.
void InitializeClubs();
/// Puts on what the player wears.
void TakePlayerData(const golf::session_state& state);
/// Builds the customize page while something else covers the screen.
void PreparePage();

}  // namespace CustomizationSession
