/*
 * Calls a list of targets in the order they were added, while letting them change that list during
 * the call. `running` counts the walks in progress. While it is above zero, removals are only
 * noted as indices, and additions go to the end, so noted indices stay valid. The next walk,
 * addition or removal outside a walk applies them first.
 */
#include "core/events/Signal.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"

namespace KDT::Core {

void Signal::Walk(const CallArgument* value) {
    if (*running == 0) ApplyRemovals();
    // A depth rather than a flag, because a target may set off the same signal again; the
    // destructor also counts down when a target throws.
    struct Guard {
        int& depth;
        explicit Guard(int& depth) : depth(depth) { ++depth; }
        ~Guard() { --depth; }
    } guard(*running);
    size_t count = targets.size();  // targets added meanwhile wait for the next time
    for (size_t i = 0; i < count; ++i) {
        SignalTarget target = targets[i];  // a copy: the list may grow under the call
        if (value) {
            target.Invoke(*value);
        } else {
            target.Invoke();
        }
    }
}

void Signal::AddTarget(SceneObject& sceneObject, std::string_view method) {
    if (*running == 0) ApplyRemovals();
    targets.push_back({Ref<SceneObject>(&sceneObject), std::string(method), {}});
}

template <typename Matches>
void Signal::RemoveWhere(Matches matches) {
    if (*running == 0) {
        ApplyRemovals();
        std::erase_if(targets, matches);
        return;
    }
    for (size_t i = 0; i < targets.size(); ++i)
        if (matches(targets[i])) indicesToRemove->push_back(i);
}

void Signal::RemoveTarget(const SceneObject& sceneObject, std::string_view method) {
    RemoveWhere([&](const SignalTarget& target) { return target.target.Get() == &sceneObject && target.method == method; });
}

void Signal::RemoveTarget(const SceneObject& sceneObject) {
    RemoveWhere([&](const SignalTarget& target) { return target.target.Get() == &sceneObject; });
}

void Signal::RemoveAllTargets() {
    RemoveWhere([](const SignalTarget&) { return true; });
}

void Signal::ApplyRemovals() {
    std::vector<size_t> indices = std::move(*indicesToRemove);
    indicesToRemove->clear();
    // Erasing from the highest index down keeps the lower ones valid: noted 1, 3, 1 becomes 3, 1,
    // and erasing 3 does not move 1.
    std::sort(indices.rbegin(), indices.rend());
    indices.erase(std::unique(indices.begin(), indices.end()), indices.end());  // a target may have been removed twice
    for (size_t index : indices) targets.erase(targets.begin() + static_cast<ptrdiff_t>(index));
}

}  // namespace KDT::Core
