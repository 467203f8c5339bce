#include "luckyshot/UILuckyShotAimPage.h"

#include "luckyshot/LuckyShotManager.h"

REGISTER(UILuckyShotAimPage, UIPage) {
    FIELDS(Prizes);
    METHODS(Signal_OnBackRelease);
}

void UILuckyShotAimPage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    UIPrizeLuckyShot::ShowAll(Prizes);
}

void UILuckyShotAimPage::Signal_OnBackRelease() {
    LuckyShotManager::Instance()->Game().CancelShot();
}
