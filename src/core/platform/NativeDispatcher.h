#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/Component.h"

/// Receives what the system sends back later, as texts of the form "name|payload".
class NativeDispatcher final : public Component {
public:
    /// The payload may hold further "|"; none when the message has no "|" at all.
    using Callback = std::function<void(const std::optional<std::string>& payload)>;

    /// Made on first use, on the object "__dispatcher", which survives scene loads.
    static NativeDispatcher& Instance();

    /// Replaces an earlier callback of the name.
    void RegisterEvent(std::string name, Callback callback);
    void RemoveEvent(std::string_view name);
    /// A message for which nobody registered is dropped.
    void dispatch(const std::string& message);

    void OnWake() override;

private:
    std::map<std::string, Callback, std::less<>> events;
};

/// The system's dialogue. The text of the pressed button arrives later as the event "alertButtonClicked".
namespace AlertViewBindings {

void AlertBox(std::string title, std::string message, std::string button = "OK", std::vector<std::string> otherButtons = {},
              bool pausesGame = true);

}  // namespace AlertViewBindings
