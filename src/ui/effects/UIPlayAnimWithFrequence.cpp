#include "ui/effects/UIPlayAnimWithFrequence.h"

#include "core/time/TimeManager.h"
#include "core/utils/GameUtils.h"

REGISTER(UIPlayAnimWithFrequence) {
    FIELDS(firstTimeFreqMin, firstTimeFreqMax, timeFreqMin, timeFreqMax, animSpeed);
}

void UIPlayAnimWithFrequence::OnWake() {
    anim = Get<ClipPlayer>();
}

void UIPlayAnimWithFrequence::OnEnable() {
    lastTime = TimeManager::Instance() && TimeManager::Instance()->MasterSource() ? TimeManager::time() : -1;
    animating = false;
    OnSetTimeFreqValues();
    if (anim) GameUtils::Reset(*anim);
}

void UIPlayAnimWithFrequence::OnDisable() {
    if (anim) GameUtils::Reset(*anim);
}

void UIPlayAnimWithFrequence::OnSetTimeFreqValues() {
    timeFreq =
        animating ? Random::Shared().Fraction(timeFreqMin, timeFreqMax) : Random::Shared().Fraction(firstTimeFreqMin, firstTimeFreqMax);
}

void UIPlayAnimWithFrequence::OnFrame() {
    if (!anim) return;
    if (animating) {
        ClipState* state = anim->State();
        if (!anim->IsPlaying() || (state && state->NormalizedTime() >= 1)) Rest();
        return;
    }
    if (lastTime < 0) lastTime = TimeManager::time();
    if (TimeManager::time() - lastTime > timeFreq) Play();
}

void UIPlayAnimWithFrequence::Play() {
    ClipState* state = anim->State();
    if (!state) return;
    state->speed = animSpeed;
    animating = anim->Restart();
}

void UIPlayAnimWithFrequence::Rest() {
    OnSetTimeFreqValues();  // the pauses between two times
    animating = false;
    anim->Stop();
    lastTime = TimeManager::time();
}
