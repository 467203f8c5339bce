#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "engine/sound/SoundClip.h"

/// Brings the sounds of its scene to the audio manager, and goes.
class SceneAudioClips final : public Component {
public:
    std::vector<Ref<SoundClip>> SceneClips;

    void OnWake() override;
};
