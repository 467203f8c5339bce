#pragma once

#include <vector>

#include "engine/objects/Component.h"

/// Something that the MonoEventsEngine runs.
class IMonoEntity {
public:
    virtual ~IMonoEntity() = default;
    /// Whether the component is switched on and its object active.
    virtual bool Enabled() const = 0;
    bool Alive = false;  // set by the engine: false from the moment of removal
};

class IMonoFixedUpdate : public virtual IMonoEntity {
public:
    virtual void MonoFixedUpdate() = 0;
};
class IMonoUpdate : public virtual IMonoEntity {
public:
    virtual void MonoUpdate() = 0;
};
class IMonoLateUpdate : public virtual IMonoEntity {
public:
    virtual void MonoLateUpdate() = 0;
};

/// The entities of one kind of step, in the order in which they were added.
template <typename T, void (T::*Step)()>
class MonoEventsSystem {
public:
    int ItemsCount() const { return static_cast<int>(items.size()); }
    IMonoEntity* GetEntity(int index) const { return items.at(index).Get(); }

    /// Entities that don't take this step are ignored. One that is added twice runs twice.
    void Add(IMonoEntity& entity) {
        if (T* item = dynamic_cast<T*>(&entity)) items.push_back(Ref<T>(item));
    }
    void Remove(const IMonoEntity& entity) {
        for (auto item = items.begin(); item != items.end(); ++item) {
            if (item->Get() != &entity) continue;
            items.erase(item);
            return;
        }
    }
    void RemoveDestroyed() {
        std::erase_if(items, [](const Ref<T>& item) { return !item; });
    }
    void Clear() { items.clear(); }

    void Execute() {
        for (size_t i = 0; i < items.size(); ++i) {
            T* item = items[i].Get();
            if (item && item->Alive && item->Enabled()) (item->*Step)();
        }
    }

private:
    std::vector<Ref<T>> items;
};

using FixedUpdateSystem = MonoEventsSystem<IMonoFixedUpdate, &IMonoFixedUpdate::MonoFixedUpdate>;
using UpdateSystem = MonoEventsSystem<IMonoUpdate, &IMonoUpdate::MonoUpdate>;
using LateUpdateSystem = MonoEventsSystem<IMonoLateUpdate, &IMonoLateUpdate::MonoLateUpdate>;

/// Runs the fixed step of every registered entity, in the order of registration. Entities register when they start and leave when
/// they are destroyed; both take effect once a frame, additions first, so that a step never sees the list change.
/// One stands in the scene; only the fixed steps have a driver.
class MonoEventsEngine final : public Component {
public:
    static void Add(IMonoEntity& entity);
    static void Remove(IMonoEntity& entity);
    static ::FixedUpdateSystem& FixedUpdateSystem();

    void OnFrame() override;
    void OnFixedStep() override;
    void OnDestroy() override;
};
