#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/SceneObject.h"

class SoundSource;

/// A loop that belongs to a place on the course, such as a brook: runs only while the main camera is near enough to hear it.
/// Stands beside the SoundSource that plays it.
class WorldAmbientSound final : public Component {
public:
    void OnStart() override;
    void OnFrame() override;

private:
    Ref<SoundSource> myAudioSource;
    double nextUpdateTime = -1;
};
