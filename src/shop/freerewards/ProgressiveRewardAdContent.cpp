#include "shop/freerewards/ProgressiveRewardAdContent.h"

#include "shop/freerewards/LadderPrizes.h"

REGISTER(ProgressiveRewardAdContent) {
    using Step = ProgressiveRewardAdContent;
    Field("LogoNumber", &Step::LogoNumber);
    Field("AmountText", &Step::AmountText);
    Field("PrizeIcon", &Step::PrizeIcon);
    Field("card", &Step::card);
    Field("shineEffect", &Step::shineEffect);
    Field("collectButton", &Step::collectButton);
    Field("collectedMark", &Step::collectedMark);
    Field("boxNote", &Step::boxNote);
    Field("animator", &Step::animator);
    Method("Signal_OnCollectRelease", &Step::Signal_OnCollectRelease);
}

void ProgressiveRewardAdContent::Setup(int position, const golf::item_won& prize, int size, State state) {
    LogoNumber->SetText(std::to_string(position + 1));
    AmountText->SetText(LadderPrizes::Amount(prize));
    PrizeIcon->SetSprite(LadderPrizes::Picture(prize, size));
    boxNote->SetActive(LadderPrizes::IsBox(prize));
    currentState = state;
    ShowState();
}

void ProgressiveRewardAdContent::SetState(State state) {
    if (std::exchange(currentState, state) == state) return;
    ShowState();
    animator->Restart(state == Collected ? "ladderStepCollected" : "ladderStepEnabled");
}

void ProgressiveRewardAdContent::ShowState() {
    const char* looks[] = {"card_yellow", "card_green", "card_grey"};
    card->SetSpriteNamed(looks[currentState]);
    shineEffect->SetActive(currentState == Idle);
    collectButton->SetActive(currentState == Idle);
    collectedMark->SetActive(currentState == Collected);
    PrizeIcon->SetAlpha(currentState == Disabled ? 0.6f : 1);
}

void ProgressiveRewardAdContent::Signal_OnCollectRelease() {
    if (currentState == Idle) Tapped.Raise();
}
