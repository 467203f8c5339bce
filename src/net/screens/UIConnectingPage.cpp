#include "net/screens/UIConnectingPage.h"

#include "ui/screens/UIFader.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIConnectingPage, UIPage) {
    FIELDS(tfConnectingLabel, content);
}

void UIConnectingPage::ShowConnectingMessage() {
    if (!UIManager::Instance) return;
    UIManager& screens = *UIManager::Instance;
    for (const char* shared : {"UITutorial", "UIHeader", "UIFooter"}) screens.Hide(shared);
    screens.HideAll<UIPopup>();
    if (screens.FindShown("UIConnectingPage")) return;
    screens.HideAll<UIPage>();
    screens.Show<UIConnectingPage>();
}

void UIConnectingPage::SetProgressShown(bool shown) {
    if (content) content->SetActive(shown);
}

void UIConnectingPage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    if (UIManager::Instance->Fader) UIManager::Instance->Fader->FadeOut(0);
    Showing.Raise();
    if (tfConnectingLabel) tfConnectingLabel->SetKey("waiting_connecting");
    AppStateManager::Change(StateManager::State::Connecting_To_Server);
}
