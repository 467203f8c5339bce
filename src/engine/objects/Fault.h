#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <utility>

class Component;

/// What to do with a fault that a component raised: one broken component doesn't take the game down. Logs it unless a test took over.
class Faults {
public:
    static void Report(std::string_view where, const Component* component, const char* what);
    /// Gets every report instead of the log; an empty function gives it back.
    static void Handle(std::function<void(const std::string&)> handler);
};

/// Runs a call; an exception is reported and goes no further.
template <typename Call>
void Guard(std::string_view where, const Component* component, Call&& call) {
    try {
        call();
    } catch (const std::exception& fault) {
        Faults::Report(where, component, fault.what());
    }
}
template <typename Call>
void Guard(std::string_view where, const Component& component, Call&& call) {
    Guard(where, &component, std::forward<Call>(call));
}
