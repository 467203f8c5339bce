#pragma once

#include <string>

/// The ball and its player, when a session starts.
namespace GameplaySession {

/// The powers that balls can have.
void InitializeBallPowers();
/// The local player, before any match.
void InitializeThePlayer(const std::string& displayName);
/// Whether the player has ever paid; matters for shots in the higher tiers.
void TakePayingUser(bool isPaying);
/// The menus are up: nobody aims, no ball is seen.
void LeaveCourse();

}  // namespace GameplaySession
