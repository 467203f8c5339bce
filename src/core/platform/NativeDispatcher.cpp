#include "core/platform/NativeDispatcher.h"

#include "engine/device/OutsideApps.h"
#include "engine/objects/SceneObject.h"

REGISTER(NativeDispatcher) {
    METHODS(dispatch);
}

namespace {
Ref<NativeDispatcher> instance;
}

NativeDispatcher& NativeDispatcher::Instance() {
    if (!instance) {
        SceneObject& object = SceneObject::Create("__dispatcher");
        object.KeepAcrossScenes();
        object.Add<NativeDispatcher>();
    }
    return *instance;
}

void NativeDispatcher::OnWake() {
    instance = this;
}

void NativeDispatcher::RegisterEvent(std::string name, Callback callback) {
    events.insert_or_assign(std::move(name), std::move(callback));
}

void NativeDispatcher::RemoveEvent(std::string_view name) {
    auto event = events.find(name);
    if (event != events.end()) events.erase(event);
}

void NativeDispatcher::dispatch(const std::string& message) {
    size_t bar = message.find('|');
    auto event = events.find(std::string_view(message).substr(0, bar));
    if (event == events.end()) return;
    Callback callback = event->second;  // it usually removes itself
    callback(bar == std::string::npos ? std::nullopt : std::optional(message.substr(bar + 1)));
}

void AlertViewBindings::AlertBox(std::string title, std::string message, std::string button, std::vector<std::string> otherButtons,
                                 bool pausesGame) {
    otherButtons.insert(otherButtons.begin(), std::move(button));
    NativeDialog::Show({std::move(title), std::move(message), std::move(otherButtons), pausesGame},
                       [](const std::string& pressed) { NativeDispatcher::Instance().dispatch("alertButtonClicked|" + pressed); });
}
