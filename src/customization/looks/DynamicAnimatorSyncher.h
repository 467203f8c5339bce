#pragma once

#include <string>
#include <vector>

#include "engine/animation/Animator.h"

/// Lets a part's animator follow chosen states of another one; in all others of them it stays in its own.
class DynamicAnimatorSyncher final : public Component {
public:
    Ref<Animator> MasterAnimator;
    std::vector<std::string> AnimationsToMirror;
    std::string SlaveDefaultAnimation;  // none: it goes on with what it does

    void OnLateFrame() override;

private:
    std::string lastState;  // of the master
};
