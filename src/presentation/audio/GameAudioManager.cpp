#include "presentation/audio/GameAudioManager.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "engine/math/Random.h"

REGISTER(GameAudioManager, AudioManager) {
    FIELDS(OffgameMusicVolume);
}

namespace {
constexpr float startOffgameSeconds[] = {0, 7.804f, 15.609f, 31.219f, 46.829f};  // where parts of the tune begin
}

void GameAudioManager::OnWake() {
    AudioManager::OnWake();
    ReadMusicEnabled(ConfigurationHandlers::Current().GeneralConfigs->GetBoolValue("musicDefaultEnabled", false));
    Instance = this;
    ServeRoomsBelow<GameSounds>(this);
}

void GameAudioManager::PlaySound(std::string_view name, float volume, bool playInPause) {
    if (IsStartingSound(name)) return;  // a button clicks, and so does what it does: once is enough
    PlaySound(std::string(name), {.volume = volume, .playInPause = playInPause});
}

void GameAudioManager::PlayOffgameMusic(const std::string& musicName, float duration, float endVolume) {
    if (IsPlayingMusic(musicName) && !IsFadingOutMusic()) return;
    int part = std::exchange(firstTimeForMusic, false) ? 0 : Random::Shared().Whole(0, std::size(startOffgameSeconds));
    FadeInMusic(musicName, duration, endVolume, startOffgameSeconds[part]);
}
