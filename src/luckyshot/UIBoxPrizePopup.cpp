#include "luckyshot/UIBoxPrizePopup.h"

#include "rewards/boxes/BoxesManager.h"
#include "ui/screens/UIManager.h"

REGISTER(UIBoxPrizePopup, UIPopup) {
    Field("tfBox", &UIBoxPrizePopup::tfBox);
    Field("BoxSprite", &UIBoxPrizePopup::BoxSprite);
    Method("Signal_OnBtRelease", &UIBoxPrizePopup::Signal_OnBtRelease);
}

void UIBoxPrizePopup::SetupPopup(int boxId, bool isGolden) {
    if (tfBox) tfBox->SetText("1 " + BoxesManager::GetChestStringNameFromInt(boxId));
    if (BoxSprite) BoxSprite->SetSprite(BoxesManager::GetBoxSpriteFromInt(boxId, isGolden));
}

void UIBoxPrizePopup::Signal_OnBtRelease() {
    UIManager::Instance->Hide(*this);
}
