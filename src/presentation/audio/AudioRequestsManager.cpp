#include "presentation/audio/AudioRequestsManager.h"

#include <algorithm>

#include "engine/picture/Camera.h"
#include "engine/time/Clocks.h"
#include "presentation/audio/GameAudioManager.h"
#include "ui/RoomsAbove.h"

REGISTER(AudioRequestsManager) {}

namespace {
bool IsInMatch() {
    const IMatchState* match = RoomAbove<IMatchState>();
    return match && !match->IsOffgame();
}
}  // namespace

bool AudioRequestsManager::IsDrownedOut(SceneObject& place, std::string_view name, float volume) {
    constexpr double atOnce = 0.05;  // seconds that ears don't tell apart
    constexpr float near = 1;        // closer by nothing gets louder
    const Camera* ears = Camera::Main();
    const float distance = ears ? Vector3::Distance(ears->Object().Position(), place.Position()) : near;
    const float loudness = volume / std::max(near, distance);
    auto last = lastHeard.find(name);
    if (last == lastHeard.end()) last = lastHeard.emplace(std::string(name), Heard()).first;
    Heard& heard = last->second;
    const bool isElsewhere = heard.place && heard.place.Get() != &place;
    if (isElsewhere && FrameTime::Now() - heard.time < atOnce && loudness <= heard.loudness) return true;
    heard = {FrameTime::Now(), &place, loudness};
    return false;
}

SoundSource* AudioRequestsManager::Request3DSound(SceneObject& place, std::string_view name, float randomPitchRange, float spatialBlend,
                                                  float volume) {
    if (!IsInMatch() || !GameAudioManager::Instance || IsDrownedOut(place, name, volume)) return nullptr;
    return GameAudioManager::Instance->Play3DSound(place, name, randomPitchRange, spatialBlend, volume);
}

bool AudioRequestsManager::RequestAmbientSound(const std::string& name, float volume) {
    if (!IsInMatch() || !GameAudioManager::Instance) return false;
    GameAudioManager::Instance->PlaySound(name, {.volume = volume});
    return true;
}
