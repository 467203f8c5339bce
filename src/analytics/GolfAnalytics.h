#pragma once

#include <string>

namespace golf {
struct game_starting;
}

/// What the makers learn from play. Features don't know of it: it listens to their events. Here is what only the flow of the game can tell.
namespace GolfAnalytics {

/// The features have taken in the session's state.
void OnSessionStateReceived();

void OnGameStartingReceived(const golf::game_starting& starting);
/// With results.
void OnGameEnded();

/// A chapter by the name of its class.
void OnTutorialStateBegun(const std::string& chapter);
void OnWrongShot();
void OnTutorialStateDone();
/// All of them.
void OnTutorialsEnded();

}  // namespace GolfAnalytics
