#pragma once

#include "presentation/audio/AudioManager.h"
#include "ui/GameSounds.h"

/// The one that the game uses.
class GameAudioManager final : public AudioManager, public GameSounds {
public:
    static inline Ref<GameAudioManager> Instance;

    float OffgameMusicVolume = 0.36f;  // of the music in the menus

    void OnWake() override;

    using AudioManager::PlaySound;
    void PlaySound(std::string_view name, float volume, bool playInPause) override;

    /// The music of the menus: nothing when it is the last one that was started. It begins at its start the first time, later at the
    /// beginning of any of its parts.
    void PlayOffgameMusic(const std::string& musicName, float duration, float endVolume);
    bool IsPlayingMusic(std::string_view name) const { return GetLastMusic() == name; }

private:
    bool firstTimeForMusic = true;
};
