#include "presentation/PresentationSession.h"

#include "presentation/audio/GameAudioManager.h"

void PresentationSession::FadeInMenuMusic(float seconds) {
    if (!GameAudioManager::Instance) return;
    GameAudioManager::Instance->PlayOffgameMusic("music_offgame", seconds, GameAudioManager::Instance->OffgameMusicVolume);
}
