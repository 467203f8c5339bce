#include "engine/animation/AnimationSystem.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/time/Clocks.h"

void AnimationSystem::OnAnimation() {
    std::erase(players, nullptr);
    std::erase(animators, nullptr);
    float seconds = FrameTime::Delta();
    // Events may switch players on and off; new ones show their first picture in this frame too.
    for (size_t i = 0; i < players.size(); i++)
        if (players[i]) players[i]->Advance(seconds);
    for (size_t i = 0; i < animators.size(); i++)
        if (animators[i]) animators[i]->Advance(seconds);
}
