#pragma once

#include <optional>
#include <tuple>

#include "core/containers/QueuePool.h"
#include "engine/objects/SceneObject.h"

class ParticleSystem;

/// Particles that a VFXHandler keeps ready. Each kind has a type of its own.
class VFX : public Component {
public:
    bool IsAlive() const;
    void Play();
    void Stop();
    /// Times the size that its template has.
    void SetScaleByCoeff(float scale);

    void OnWake() override;

private:
    Ref<ParticleSystem> particleSystem;
    Vector3 originalScale{1, 1, 1};
};

/// Goes back by itself when it is over.
class VFXSandImpact final : public VFX {
public:
    void OnFrame() override;
};

/// Whoever took it gives it back.
class VFXSandTrail final : public VFX {};

/// Effects that come in quick succession: made once for each time that they are seen at the same moment, and then used again.
class VFXHandler final : public Component {
public:
    static inline Ref<VFXHandler> instance;

    Ref<VFXSandImpact> vfxSandImpactTemplate;
    Ref<VFXSandTrail> vfxSandTrailTemplate;

    /// The first template of a kind stays until DeRegister, which destroys what is free.
    template <typename T>
    void Register(T& kind) {
        std::optional<QueuePool<T>>& pool = PoolOf<T>();
        if (!pool) pool.emplace(kind, &Object(), 0);
    }
    template <typename T>
    void DeRegister() {
        if (PoolOf<T>()) PoolOf<T>()->Clear();
        PoolOf<T>().reset();
    }
    /// Inactive; for who wants to set it up first.
    template <typename T>
    T& Get() {
        T& effect = Registered<T>().GetItemFromPool();
        effect.Object().SetActive(false);
        return effect;
    }
    template <typename T>
    T& Play(const Vector3& position, float scale = 1) {
        T& effect = Registered<T>().GetItemFromPool();
        effect.Object().SetPosition(position);
        effect.SetScaleByCoeff(scale);
        effect.Play();
        return effect;
    }
    template <typename T>
    void Recycle(T& effect) {
        effect.Stop();
        Registered<T>().ReleaseItem(effect);
    }

    void OnWake() override;
    void OnDestroy() override;

private:
    template <typename T>
    std::optional<QueuePool<T>>& PoolOf() {
        return std::get<std::optional<QueuePool<T>>>(pools);
    }
    template <typename T>
    QueuePool<T>& Registered() {
        Expect(PoolOf<T>().has_value(), "this kind of effect has a template");
        return *PoolOf<T>();
    }

    std::tuple<std::optional<QueuePool<VFXSandImpact>>, std::optional<QueuePool<VFXSandTrail>>> pools;
};
