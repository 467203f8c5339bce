#pragma once

#include <string>

/// The ball and its player, when a session starts.
namespace GameplaySession {

/// The powers that balls can have.
inline void InitializeBallPowers() {}
/// The local player, before any match.
inline void InitializeThePlayer(const std::string& /*displayName*/) {}
/// The menus are up: nobody aims, no ball is seen.
inline void LeaveCourse() {}

}  // namespace GameplaySession
