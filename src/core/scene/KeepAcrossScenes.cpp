#include "core/scene/KeepAcrossScenes.h"

#include "engine/objects/SceneObject.h"

REGISTER(KeepAcrossScenes) {}

void KeepAcrossScenes::OnWake() {
    Object().KeepAcrossScenes();
}
