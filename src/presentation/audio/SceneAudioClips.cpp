#include "presentation/audio/SceneAudioClips.h"

#include "engine/objects/SceneObject.h"
#include "presentation/audio/GameAudioManager.h"

REGISTER(SceneAudioClips) {
    FIELDS(SceneClips);
}

void SceneAudioClips::OnWake() {
    if (SceneClips.empty() || !GameAudioManager::Instance) return;
    GameAudioManager::Instance->ReplaceSceneClips(SceneClips);
    SceneObject::RemoveNow(*this);
}
