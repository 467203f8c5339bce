#pragma once

#include <string>
#include <string_view>

#include "engine/objects/Component.h"
#include "engine/objects/SceneObject.h"

class SoundSource;

/// Through here the ball and the things on the course ask for their sounds. Outside a match they get none.
class AudioRequestsManager final : public Component {
public:
    static inline Ref<AudioRequestsManager> Instance;

    /// From where the object is; see AudioManager::Play3DSound. Null when nothing is played.
    SoundSource* Request3DSound(SceneObject& place, std::string_view name, float randomPitchRange, float spatialBlend, float volume);
    /// The same everywhere. False when it was refused.
    bool RequestAmbientSound(const std::string& name, float volume);

    void OnWake() override { Instance = this; }
};
