#include "luckyshot/UILuckyShotAimPage.h"

#include "luckyshot/LuckyShotManager.h"

REGISTER(UILuckyShotAimPage, UIPage) {
    Field("Prizes", &UILuckyShotAimPage::Prizes);
    Method("Signal_OnBackRelease", &UILuckyShotAimPage::Signal_OnBackRelease);
}

void UILuckyShotAimPage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    UIPrizeLuckyShot::ShowAll(Prizes);
}

void UILuckyShotAimPage::Signal_OnBackRelease() {
    LuckyShotManager::Instance()->CancelShot();
}
