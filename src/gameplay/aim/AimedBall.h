#pragma once

#include "engine/math/Vector.h"

class GolfPlayer;

/// The ball that the finger plays, as the player sees it.
namespace AimedBall {

/// The local player; without a match the first participant there is. Null when there is none.
GolfPlayer* Player();
/// Of its picture, which lies below its body by the hole's level.
Vector3 Place(const GolfPlayer& player);
/// Where the main camera shows it, in pixels.
Vector2 OnScreen(const GolfPlayer& player);
/// Degrees from straight up to the way from the finger to the ball; negative with the finger left of the ball.
float CalculateAngleRotation(Vector2 touch, Vector2 ball);

}  // namespace AimedBall
