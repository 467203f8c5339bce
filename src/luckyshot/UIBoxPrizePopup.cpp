#include "luckyshot/UIBoxPrizePopup.h"

#include "rewards/boxes/BoxesManager.h"
#include "ui/screens/UIManager.h"

REGISTER(UIBoxPrizePopup, UIPopup) {
    FIELDS(tfBox, BoxSprite);
    METHODS(Signal_OnBtRelease);
}

void UIBoxPrizePopup::SetupPopup(int boxId, bool isGolden) {
    if (tfBox) tfBox->SetText("1 " + BoxesManager::GetChestStringNameFromInt(boxId));
    if (BoxSprite) BoxSprite->SetSprite(BoxesManager::GetBoxSpriteFromInt(boxId, isGolden));
}

void UIBoxPrizePopup::Signal_OnBtRelease() {
    UIManager::Instance->Hide(*this);
}
