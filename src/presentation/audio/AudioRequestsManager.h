#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/objects/Component.h"
#include "engine/objects/SceneObject.h"

class SoundSource;

/// Through here the ball and the things on the course ask for their sounds. Outside a match they get none.
class AudioRequestsManager final : public Component {
public:
    static inline Ref<AudioRequestsManager> Instance;

    /// From where the object is; see AudioManager::Play3DSound. Null when nothing is played. Of several that ask for the same sound at once
    /// only those are heard that are louder than the ones before: six balls that land together don't make a bang.
    SoundSource* Request3DSound(SceneObject& place, std::string_view name, float randomPitchRange, float spatialBlend, float volume);
    /// The same everywhere. False when it was refused.
    bool RequestAmbientSound(const std::string& name, float volume);

    void OnWake() override { Instance = this; }

private:
    bool IsDrownedOut(SceneObject& place, std::string_view name, float volume);

    struct Heard {
        double time = -1;
        Ref<SceneObject> place;
        float loudness = 0;
    };
    std::map<std::string, Heard, std::less<>> lastHeard;  // of each sound
};
