#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/CallByName.h"
#include "engine/objects/FieldValue.h"
#include "engine/objects/Ref.h"

namespace KDT::Core {

/// A scene object and the name of its method.
using SignalTarget = NamedCall;

/// An event whose listeners are wired by name, in layouts or by code, and called in the order in which they were added.
/// Changes made by a handler take effect once the signal has been raised: a target that is removed meanwhile is still called.
class Signal {
public:
    /// Without an argument.
    static Signal CreateVoid() { return {}; }

    void Invoke() { Walk(nullptr); }
    void Invoke(const CallArgument& value) { Walk(&value); }

    /// The same pair may be added more than once and is then called once for each.
    void AddTarget(SceneObject& sceneObject, std::string_view method);
    void RemoveTarget(const SceneObject& sceneObject, std::string_view method);
    void RemoveTarget(const SceneObject& sceneObject);
    void RemoveAllTargets();

    const std::vector<SignalTarget>& Targets() const { return targets; }

private:
    friend struct FieldValue<Signal>;

    void Walk(const CallArgument* value);
    template <typename Matches>
    void RemoveWhere(Matches matches);
    void ApplyRemovals();

    std::vector<SignalTarget> targets;
    NotCloned<int> running;  // how many invocations are under way, one inside the other
    NotCloned<std::vector<size_t>> indicesToRemove;
};

}  // namespace KDT::Core

namespace Corvalen::Core {
using KDT::Core::Signal;
using KDT::Core::SignalTarget;
}  // namespace Corvalen::Core

/// In a layout a signal is written as a list of calls: onPause="Header.Signal_OnPause, Footer.Signal_OnPause".
template <>
struct FieldValue<KDT::Core::Signal> {
    static constexpr const char* expected = FieldValue<std::vector<NamedCall>>::expected;
    static bool Read(const FieldSource& source, KDT::Core::Signal& value) {
        return FieldValue<std::vector<NamedCall>>::Read(source, value.targets);
    }
};
