#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/scene/Manager.h"
#include "engine/math/Vector.h"
#include "engine/objects/SceneObject.h"

/// Particles by name: "Fx_WaterSplash" is a layout. What is over is used again.
class EffectsManager final : public Manager<EffectsManager> {
public:
    /// Goes when its particles are gone, or after so many seconds if a lifetime is given. Null for an effect that nobody has made.
    SceneObject* AddEffect(std::string_view name, const Vector3& position, float scale = 1, float lifetime = 0);
    void ClearEffects();

    void OnFrame() override;

private:
    struct Played {
        Ref<SceneObject> object;  // inactive once it is over
        double end = 0;           // frame time; 0 while its particles tell
    };

    static inline int usedEffects = 0;                                // so that each has a name of its own: Fx_WaterSplash_12
    std::map<std::string, std::vector<Played>, std::less<>> effects;  // the instances of each
};
