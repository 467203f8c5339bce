#pragma once

#include <string_view>

#include "engine/math/Vector.h"
#include "engine/objects/SceneObject.h"

class GolfPlayer;
class SoundSource;

/// A sound from where the ball is seen, quieter when it isn't the local player's. Nothing while its picture waits for the link.
/// Null when nothing is played.
SoundSource* BallSound(const GolfPlayer& player, std::string_view clip, float pitchRange = 0, float ownVolume = 1, float otherVolume = 1);

/// An effect where the ball is seen, moved by the offset. Null for a ball without effects, and for an effect that nobody has made.
SceneObject* BallEffect(const GolfPlayer& player, std::string_view name, const Vector3& offset = {}, float scale = 1);
