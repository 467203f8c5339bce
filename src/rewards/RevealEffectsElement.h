#pragma once

#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/objects/SceneObject.h"

class ParticleSystem;
class ShakeDispatcher;

enum class RevealEffectsTypes { Premium, Vip, Random };
VALUE_NAMES(RevealEffectsTypes, Premium, Vip, Random)

/// What tells how rare a reward card is before it turns. A card may lack some of the effects: whatever is asked of those does nothing.
class RevealEffectsElement final : public Component {
public:
    struct EffectStruct {
        RevealEffectsTypes effectType = RevealEffectsTypes::Premium;
        Ref<SceneObject> parent;  // of all that belongs to the effect
        std::vector<Ref<ParticleSystem>> particleSystem;
        Ref<ShakeDispatcher> shakeDispatcher;
        std::vector<Ref<SceneObject>> toDisableWhenTurned;
    };

    std::vector<EffectStruct> effectList;  // one of each type

    /// None when the card lacks the effect.
    std::vector<Ref<ParticleSystem>> GetParticleSystems(RevealEffectsTypes type) const;
    ShakeDispatcher* GetShakeDispatcher(RevealEffectsTypes type) const;

    void SetShakeDispatcherEnable(RevealEffectsTypes type, bool on);
    void SetBackOverEnable(RevealEffectsTypes type, bool on);
    void SetActiveEffectByType(RevealEffectsTypes type, bool on);

    void OnWake() override;

private:
    const EffectStruct* Find(RevealEffectsTypes type) const;
};
