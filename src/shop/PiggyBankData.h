#pragma once

#include "engine/animation/Animator.h"

/// How the piggy bank looks while it is opened.
class PiggyBankData final : public Asset {
public:
    std::string boxMdl;                                 // a layout
    Ref<AnimatorController> runtimeAnimatorController;  // its movement "Open"
    std::string FxOpen;                                 // a layout; none when empty
};
