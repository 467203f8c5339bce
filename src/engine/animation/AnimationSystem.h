#pragma once

#include <algorithm>
#include <vector>

#include "engine/objects/World.h"

class Animator;
class ClipPlayer;

/// Moves everything that plays on by one frame.
class AnimationSystem final : public System {
public:
    static AnimationSystem& Current() { return World::Current().Get<AnimationSystem>(); }

    void Add(ClipPlayer& player) { players.push_back(&player); }
    void Remove(ClipPlayer& player) { std::ranges::replace(players, &player, nullptr); }
    void Add(Animator& animator) { animators.push_back(&animator); }
    void Remove(Animator& animator) { std::ranges::replace(animators, &animator, nullptr); }

    void OnAnimation() override;

private:
    std::vector<ClipPlayer*> players;  // null where one was taken out
    std::vector<Animator*> animators;
};
