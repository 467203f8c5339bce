#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/sound/SoundClip.h"

/// Now and then one of the sounds that belong to the land: a bird, a gust. The longer nothing was heard, the likelier one comes.
/// Only while the music is switched on.
class WorldAmbientRandomSoundsManager final : public Component {
public:
    static inline Ref<WorldAmbientRandomSoundsManager> Instance;

    struct SoundsList {
        std::string envName;
        std::vector<Ref<SoundClip>> clips;
    };
    std::vector<SoundsList> randomSoundPerEnvironment;
    float minSecondsBetweenSounds = 10;
    float baseChance = 0.2f;  // that one comes, tried in each frame
    float chanceIncrementOverSeconds = 0.1f;

    /// Begins with the sounds of this land.
    void SetCurrentEnvironment(const std::string& env);
    void Stop() { active = false; }
    /// Empty when nothing was played yet.
    const std::string& LastPlayedClip() const { return lastClip; }

    void OnWake() override { Instance = this; }
    void OnFrame() override;

private:
    void PlayOne();

    std::string environment, lastClip;
    bool active = false;
    float currentRemainingSeconds = 0, currentChance = 0;
};
