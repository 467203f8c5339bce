#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Text.h"
#include "ui/GameSounds.h"

/// Answers a tap on something that isn't ready: the countdown steps forward.
inline void SayNotYet(const Text& countdown) {
    GameSounds::Play("refused");
    if (ClipPlayer* clip = countdown.Get<ClipPlayer>()) clip->Restart();
}
