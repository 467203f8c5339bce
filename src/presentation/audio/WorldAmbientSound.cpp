#include "presentation/audio/WorldAmbientSound.h"

#include "engine/math/Random.h"
#include "engine/picture/Camera.h"
#include "engine/sound/SoundSource.h"
#include "engine/time/Clocks.h"
#include "presentation/audio/GameAudioManager.h"

REGISTER(WorldAmbientSound) {}

void WorldAmbientSound::OnStart() {
    myAudioSource = Get<SoundSource>();
}

void WorldAmbientSound::OnFrame() {
    const Camera* listener = Camera::Main();
    if (!myAudioSource || !listener) return;
    bool soundsEnabled = GameAudioManager::Instance && GameAudioManager::Instance->SoundsEnabled;
    myAudioSource->mute = !soundsEnabled || FrameTime::Scale() <= 0;

    if (FrameTime::Now() < nextUpdateTime) return;
    nextUpdateTime = FrameTime::Now() + 0.1 + Random::Shared().Whole(0, 4) * 0.016;  // not all of them in the same frame
    bool isNear = Vector3::Distance(listener->Object().Position(), Object().Position()) <= myAudioSource->maximumDistance;
    if (isNear == myAudioSource->IsPlaying()) return;
    if (isNear)
        myAudioSource->Play();
    else
        myAudioSource->Stop();
}
