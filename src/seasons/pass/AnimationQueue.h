#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/animation/ClipPlayer.h"
#include "engine/objects/Event.h"

/// Plays clips one after the other.
class AnimationQueue final : public Component {
public:
    struct Step {
        Ref<ClipPlayer> player;
        std::string clip;
    };

    /// After the last clip of this queue: a new one forgets who listened.
    Event<> OnQueueOver;

    void StartQueue(const std::vector<Step>& steps);
    void StopQueue();

    void OnFrame() override;
    void OnDisable() override { StopQueue(); }

private:
    void PlayNext();

    NotCloned<std::deque<Step>> queue;
};
