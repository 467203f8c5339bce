#pragma once

#include <string_view>

#include "core/services/RoomAbove.h"

/// Sounds as screens ask for them. The game's audio manager plays them; until it wakes there is silence.
class GameSounds {
public:
    virtual ~GameSounds() = default;
    virtual void PlaySound(std::string_view name, float volume, bool playInPause) = 0;

    static void Play(std::string_view name, float volume = 1, bool playInPause = false) {
        if (GameSounds* sounds = RoomAbove<GameSounds>()) sounds->PlaySound(name, volume, playInPause);
    }
};
