#include "ui/screens/UITransitionManager.h"

#include "core/time/Easing.h"
#include "engine/time/Clocks.h"

REGISTER(UITransitionStateData) {
    FIELDS(state, delayTimeBefore, duration, waitTimeAfter);
    Field("camera", &UITransitionStateData::StateCameraTransform);
}
REGISTER(UITransitionManager) {
    Field("UI3DCamera", &UITransitionManager::UI3DCameraTranform);
    FIELDS(transitions);
}

void UITransitionManager::OnWake() {
    Instance = this;
    SetState(UIStates::Default, true);
}

const UITransitionStateData* UITransitionManager::Current() const {
    return current < transitions.size() ? &transitions[current] : nullptr;
}
UIStates UITransitionManager::GetState() const {
    return Current() ? Current()->state : UIStates::Default;
}

const UITransitionStateData* UITransitionManager::GetTransitionStateData(UIStates state) const {
    auto found = std::ranges::find(transitions, state, &UITransitionStateData::state);
    return found == transitions.end() ? nullptr : &*found;
}

void UITransitionManager::SetState(UIStates state, bool directToState) {
    if (isInTransition && state == GetState()) return;
    if (const UITransitionStateData* found = GetTransitionStateData(state)) current = found - transitions.data();
    if (!UI3DCameraTranform || !Current()) return;

    const Ref<SceneObject>& goal = Current()->StateCameraTransform;
    UI3DCameraTranform->SetActive(static_cast<bool>(goal));
    isInTransition = false;
    if (!goal) return;
    if (directToState) {
        UI3DCameraTranform->SetPosition(goal->Position());
        UI3DCameraTranform->SetRotation(goal->Rotation());
        return;
    }
    startPosition = UI3DCameraTranform->Position();
    startRotation = UI3DCameraTranform->Rotation();
    time = 0;
    isInTransition = true;
}

void UITransitionManager::OnFrame() {
    if (!isInTransition || !UI3DCameraTranform || !Current() || !Current()->StateCameraTransform) return;
    const UITransitionStateData& to = *Current();
    time += FrameTime::Delta();
    float moved = time - to.delayTimeBefore;
    if (moved < 0) return;

    float part = to.duration > 0 ? std::min(moved / to.duration, 1.0f) : 1;
    float eased = Easing::EaseInOutQuad(part, 0, 1, 1);
    UI3DCameraTranform->SetPosition(Vector3::Lerp(startPosition, to.StateCameraTransform->Position(), eased));
    UI3DCameraTranform->SetRotation(Quaternion::Slerp(startRotation, to.StateCameraTransform->Rotation(), eased));
    if (moved >= to.duration + to.waitTimeAfter) isInTransition = false;
}
