#pragma once

#include <string>
#include <variant>
#include <vector>

#include "engine/objects/Ref.h"

class SceneObject;

/// What a call by name carries: nothing, a switch, a number, a text or an object.
using CallArgument = std::variant<std::monostate, bool, double, std::string, Ref<Tracked>>;

/// Reads "true", "12.5" and words as they would be written in a layout.
CallArgument ParseArgument(const std::string& text);

/// "Object X, method Y, perhaps with this value": how layouts wire a button to code.
struct NamedCall {
    Ref<SceneObject> target;
    std::string method;
    CallArgument argument;
    bool climbs = false;  // goes to the nearest ancestor that has the method, when the target hasn't

    /// Calls the method on every component of the target that has it. No target or no such method is no error: false.
    bool Invoke() const { return Invoke(argument); }
    bool Invoke(const CallArgument& value) const;
};
