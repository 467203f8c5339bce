#pragma once

#include "engine/animation/ClipPlayer.h"

/// Plays the object's clip now and then, after pauses of chance length. Pauses stand still with the game's time.
class UIPlayAnimWithFrequence final : public Component {
public:
    float firstTimeFreqMin = 4, firstTimeFreqMax = 8;  // seconds before the first time
    float timeFreqMin = 5, timeFreqMax = 5;            // and between two times
    float animSpeed = 1;

    void OnSetTimeFreqValues();

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void Play();
    void Rest();

    Ref<ClipPlayer> anim;
    float timeFreq = 0;
    double lastTime = -1;
    bool animating = false;
};
