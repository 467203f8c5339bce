#include "presentation/audio/AudioRequestsManager.h"

#include "presentation/audio/GameAudioManager.h"
#include "ui/RoomsAbove.h"

REGISTER(AudioRequestsManager) {}

namespace {
bool IsInMatch() {
    const IMatchState* match = RoomAbove<IMatchState>();
    return match && !match->IsOffgame();
}
}  // namespace

SoundSource* AudioRequestsManager::Request3DSound(SceneObject& place, std::string_view name, float randomPitchRange, float spatialBlend,
                                                  float volume) {
    if (!IsInMatch() || !GameAudioManager::Instance) return nullptr;
    return GameAudioManager::Instance->Play3DSound(place, name, randomPitchRange, spatialBlend, volume);
}

bool AudioRequestsManager::RequestAmbientSound(const std::string& name, float volume) {
    if (!IsInMatch() || !GameAudioManager::Instance) return false;
    GameAudioManager::Instance->PlaySound(name, {.volume = volume});
    return true;
}
