/*
 * Turns the text of a wired call into a typed value, offers it to the target and perhaps its
 * ancestors, and converts it to the type that the receiver asks for.
 */
#include "engine/objects/CallByName.h"

#include "engine/data/Numbers.h"
#include "engine/objects/SceneObject.h"

// "true" gives a bool, "12.5" a double, empty text no value; anything else stays text.
CallArgument ParseArgument(const std::string& text) {
    if (text.empty()) return {};
    if (text == "true" || text == "false") return text == "true";
    if (std::optional<double> number = Numbers::ParseFraction(text)) return *number;
    return text;
}

bool NamedCall::Invoke(const CallArgument& value) const {
    // Without climbs only the target is asked; with it the walk ends at the first object whose
    // Send returns true.
    for (SceneObject* object = target.Get(); object; object = object->Parent()) {
        if (object->Send(method, value)) return true;
        if (!climbs) break;
    }
    return false;
}

bool TakeArgument(const CallArgument& argument, bool& value) {
    if (const bool* given = std::get_if<bool>(&argument)) return value = *given, true;
    if (const double* given = std::get_if<double>(&argument)) return value = *given != 0, true;
    return false;
}

bool TakeArgument(const CallArgument& argument, double& value) {
    if (const double* given = std::get_if<double>(&argument)) return value = *given, true;
    if (const bool* given = std::get_if<bool>(&argument)) return value = *given, true;
    return false;
}

// A bool isn't turned into text; false leaves value as it was.
bool TakeArgument(const CallArgument& argument, std::string& value) {
    if (const std::string* given = std::get_if<std::string>(&argument)) return value = *given, true;
    if (const double* given = std::get_if<double>(&argument)) return value = Numbers::Shortest(*given), true;
    return false;
}
