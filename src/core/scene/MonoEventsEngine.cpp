#include "core/scene/MonoEventsEngine.h"

#include "engine/objects/TypeInfo.h"

REGISTER(MonoEventsEngine) {}

namespace {

std::vector<Ref<IMonoEntity>> entitiesToAdd, entitiesToRemove;

template <typename Apply>
void ApplyToAll(std::vector<Ref<IMonoEntity>>& requests, Apply apply) {
    for (const Ref<IMonoEntity>& entity : requests)
        if (entity) apply(*entity);
    requests.clear();
}

}  // namespace

FixedUpdateSystem& MonoEventsEngine::FixedUpdateSystem() {
    static ::FixedUpdateSystem system;
    return system;
}

void MonoEventsEngine::Add(IMonoEntity& entity) {
    entitiesToAdd.push_back(&entity);
    entity.Alive = true;
}

void MonoEventsEngine::Remove(IMonoEntity& entity) {
    entitiesToRemove.push_back(&entity);
    entity.Alive = false;
}

void MonoEventsEngine::OnFrame() {
    ApplyToAll(entitiesToAdd, [](IMonoEntity& entity) { FixedUpdateSystem().Add(entity); });
    ApplyToAll(entitiesToRemove, [](IMonoEntity& entity) { FixedUpdateSystem().Remove(entity); });
    FixedUpdateSystem().RemoveDestroyed();
}

void MonoEventsEngine::OnFixedStep() {
    FixedUpdateSystem().Execute();
}
void MonoEventsEngine::OnDestroy() {
    FixedUpdateSystem().Clear();
}
