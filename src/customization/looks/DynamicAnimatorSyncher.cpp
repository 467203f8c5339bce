#include "customization/looks/DynamicAnimatorSyncher.h"

#include <algorithm>

REGISTER(DynamicAnimatorSyncher) {
    Field("MasterAnimator", &DynamicAnimatorSyncher::MasterAnimator);
    Field("AnimationsToMirror", &DynamicAnimatorSyncher::AnimationsToMirror);
    Field("SlaveDefaultAnimation", &DynamicAnimatorSyncher::SlaveDefaultAnimation);
}

void DynamicAnimatorSyncher::OnLateFrame() {
    Animator* slave = Get<Animator>();
    if (!MasterAnimator || !slave) return;
    slave->SetEnabled(MasterAnimator->IsEnabled());
    if (!slave->IsEnabled()) return;
    slave->speed = MasterAnimator->speed;

    const std::string& state = MasterAnimator->CurrentState();
    const bool isNew = std::exchange(lastState, state) != state;
    if (std::find(AnimationsToMirror.begin(), AnimationsToMirror.end(), state) != AnimationsToMirror.end()) {
        const float time = MasterAnimator->NormalizedTime();
        if (!isNew && slave->IsIn(state) && slave->NormalizedTime() == time) return;
        slave->Play(state, time);
        slave->Update(0);
    } else if (isNew && !SlaveDefaultAnimation.empty()) {
        slave->Play(SlaveDefaultAnimation);
        slave->Update(0);
    }
}
