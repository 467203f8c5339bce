/*
 * Builds one line for a reported fault and gives it to the handler that was set, else to the log.
 */
#include "engine/objects/Fault.h"

#include "engine/data/Log.h"
#include "engine/objects/SceneObject.h"

namespace {
// Created at the first use, so it exists however early a fault is reported.
std::function<void(const std::string&)>& Handler() {
    static std::function<void(const std::string&)> handler;
    return handler;
}
}  // namespace

void Faults::Report(std::string_view where, const Component* component, const char* what) {
    std::string line = component ? Format("{} of {} on \"{}\" failed: {}", where, component->Type().name, component->ObjectName(), what)
                                 : Format("{} failed: {}", where, what);
    if (Handler())
        Handler()(line);
    else
        Log::Error("{}", line);
}

void Faults::Handle(std::function<void(const std::string&)> handler) {
    Handler() = std::move(handler);
}
