#include "presentation/audio/WorldAmbientRandomSoundsManager.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clocks.h"
#include "presentation/audio/AudioRequestsManager.h"
#include "presentation/audio/GameAudioManager.h"

using SoundsList = WorldAmbientRandomSoundsManager::SoundsList;

REGISTER(SoundsList) {
    FIELDS(envName, clips);
}
REGISTER(WorldAmbientRandomSoundsManager) {
    FIELDS(randomSoundPerEnvironment, minSecondsBetweenSounds, baseChance, chanceIncrementOverSeconds);
    Field("environment", &WorldAmbientRandomSoundsManager::SetCurrentEnvironment);
}

namespace {
constexpr float volume = 1.1f;
}

void WorldAmbientRandomSoundsManager::SetCurrentEnvironment(const std::string& env) {
    environment = env;
    currentRemainingSeconds = minSecondsBetweenSounds;
    currentChance = baseChance;
    lastClip.clear();
    active = true;
}

void WorldAmbientRandomSoundsManager::OnFrame() {
    if (!active || !GameAudioManager::Instance || !GameAudioManager::Instance->MusicsEnabled) return;
    currentRemainingSeconds = std::max(0.0f, currentRemainingSeconds - FrameTime::Delta());
    if (currentRemainingSeconds > 0) return;
    if (!Random::Shared().Chance(currentChance)) {
        currentChance += chanceIncrementOverSeconds * FrameTime::Delta();
        return;
    }
    currentRemainingSeconds = minSecondsBetweenSounds;
    currentChance = baseChance;
    PlayOne();
}

void WorldAmbientRandomSoundsManager::PlayOne() {
    auto land = std::ranges::find(randomSoundPerEnvironment, environment, &SoundsList::envName);
    if (land == randomSoundPerEnvironment.end()) return Stop();

    std::vector<std::string> names;
    for (const Ref<SoundClip>& clip : land->clips)
        if (clip) names.push_back(clip->name);
    if (std::ranges::any_of(names, [&](const std::string& name) { return name != lastClip; }))
        std::erase(names, lastClip);  // not twice in a row
    if (names.empty()) return;
    lastClip = names[static_cast<size_t>(Random::Shared().Whole(0, static_cast<int>(names.size())))];
    if (!AudioRequestsManager::Instance || !AudioRequestsManager::Instance->RequestAmbientSound(lastClip, volume)) Stop();
}
