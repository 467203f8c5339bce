#include "ui/popups/UILoadingScreen.h"

#include "engine/data/Text.h"

REGISTER(UILoadingScreen, UIPopup) {
    Field("LoadingNumText", &UILoadingScreen::loadingNumText);
    Field("LoadingBarFg", &UILoadingScreen::loadingBar);
    Field("LoadingBar", &UILoadingScreen::loadingBarGo);
}

void UILoadingScreen::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    ShowProgress(0);
    HideLoading();
}

void UILoadingScreen::LoadingUpdate(float value01) {
    if (value01 > 0 && loadingBarGo) loadingBarGo->SetActive(true);
    ShowProgress(Scalar::Clamp01(value01));
}

void UILoadingScreen::LoadingEnd() {
    ShowProgress(1);
}

void UILoadingScreen::HideLoading() {
    if (loadingBarGo) loadingBarGo->SetActive(false);
}

void UILoadingScreen::ShowProgress(float part) {
    if (loadingNumText) loadingNumText->SetText(Format("{}%", static_cast<int>(part * 100)));
    if (loadingBar) loadingBar->SetFill(part);
}
