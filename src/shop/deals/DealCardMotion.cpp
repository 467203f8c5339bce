#include "shop/deals/DealCardMotion.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Canvas.h"
#include "ui/GameSounds.h"

REGISTER(DealCardMotion) {}

static constexpr const char* entrance = "dailyDealItem@Enter";

void DealCardMotion::AnimateEntrance(float delay) {
    entering.Stop();
    entering = Start(Enter(delay));
}

Routine DealCardMotion::Enter(float delay) {
    Get<CanvasGroup>()->SetAlpha(0);
    co_await Seconds(delay);
    GameSounds::Play("popup_in", 0.5f);
    Play(entrance);
}

void DealCardMotion::Play(const char* clip) {
    Get<ClipPlayer>()->Restart(clip);
}

void DealCardMotion::Rest() {
    entering.Stop();
    auto* clips = Get<ClipPlayer>();
    clips->Stop();
    clips->SampleAtNormalized(entrance, 1);
}
