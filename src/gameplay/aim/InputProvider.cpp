#include "gameplay/aim/InputProvider.h"

#include <algorithm>

#include "engine/device/Input.h"

REGISTER(InputProvider) {}

/// A second finger that is lifted would make the shot of the first one.
void InputProvider::OnWake() {
    Manager::OnWake();
    Input::SetMultiTouch(false);
}

void InputProvider::AddReceiver(IInputReceiver* receiver) {
    if (std::ranges::find(receivers, receiver, &Ref<IInputReceiver>::Get) == receivers.end()) receivers.emplace_back(receiver);
}

void InputProvider::RemoveReceiver(IInputReceiver* receiver) {
    std::erase_if(receivers, [&](const Ref<IInputReceiver>& each) { return each.Get() == receiver; });
}

void InputProvider::OnFrame() {
    std::erase_if(receivers, [](const Ref<IInputReceiver>& each) { return !each; });
    if (Input::Touches().empty()) return;
    const Touch touch = Input::Touches().front();
    for (const Ref<IInputReceiver>& receiver : std::vector(receivers)) {
        if (!receiver) continue;
        switch (touch.phase) {
            case TouchPhase::Began: receiver->OnInputDown(touch.position); break;
            case TouchPhase::Moved:
            case TouchPhase::Stationary: receiver->OnInputPressed(touch.position); break;
            case TouchPhase::Ended: receiver->OnInputUp(touch.position); break;
            case TouchPhase::Canceled: receiver->OnInputCanceled(); break;
        }
    }
}
