#include "core/scene/SingletonComponent.h"

namespace Corvalen::Core {

SceneObject& SingletonSceneObject::Object() {
    static Ref<SceneObject> object;
    if (!object) {
        object = &SceneObject::Create("Singletons");
        object->KeepAcrossScenes();
    }
    return *object;
}

}  // namespace Corvalen::Core
