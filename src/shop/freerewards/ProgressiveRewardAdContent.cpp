#include "shop/freerewards/ProgressiveRewardAdContent.h"

#include "core/text/Translation.h"
#include "protocol/Boxes.h"
#include "shop/freerewards/LadderPrizes.h"
#include "ui/GameSounds.h"

REGISTER(ProgressiveRewardAdContent) {
    FIELDS(LogoNumber, AmountText, PrizeIcon, card, shineEffect, collectButton, collectedMark, videoIcon, collectFx, resetFx, animator);
    METHODS(Signal_OnCollectRelease);
}

void ProgressiveRewardAdContent::Setup(int position, const golf::item_won& prize, int size, State state) {
    LogoNumber->SetText(std::to_string(position + 1));
    const bool isOneBox = LadderPrizes::IsBox(prize) && prize.quantity == 1;
    AmountText->SetText(isOneBox ? Translation::Text("video_ads_bag_open_immediately") : LadderPrizes::Amount(prize));
    PrizeIcon->SetSprite(LadderPrizes::Picture(prize, size));
    currentState = state;
    ShowState();
}

void ProgressiveRewardAdContent::SetState(State state) {
    if (std::exchange(currentState, state) == state) return;
    ShowState();
    animator->Restart(state == Collected ? "ladderStepCollected" : "ladderStepEnabled");
    if (state != Collected) return;
    GameSounds::Play("click");
    collectFx->SetActive(true);
}

void ProgressiveRewardAdContent::ComeAgain(float delay) {
    Start(AppearAfter(delay));
}

Routine ProgressiveRewardAdContent::AppearAfter(float delay) {
    animator->SampleAtNormalized("ladderStepReset", 0);
    co_await Seconds(delay);
    animator->Restart("ladderStepReset");
    resetFx->SetActive(true);
}

void ProgressiveRewardAdContent::ShowState() {
    const char* looks[] = {"card_yellow", "card_green", "card_grey"};
    card->SetSpriteNamed(looks[currentState]);
    shineEffect->SetActive(currentState == Idle);
    collectButton->SetActive(currentState == Idle);
    collectedMark->SetActive(currentState == Collected);
    videoIcon->Object().SetActive(currentState != Collected);
    videoIcon->SetAlpha(currentState == Idle ? 1 : 0.45f);
    PrizeIcon->SetAlpha(currentState == Disabled ? 0.6f : 1);
}

void ProgressiveRewardAdContent::Signal_OnCollectRelease() {
    if (currentState == Idle) Tapped.Raise();
}
