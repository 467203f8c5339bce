#include "ui/popups/WaitSign.h"

#include "ui/popups/UIWaitingPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(WaitSign) {}

void WaitSign::Show() {
    UIManager::Instance->Get<UIInputBlockingPopup>()->Object().FindDeep("waitSign")->SetActive(true);
}

void WaitSign::OnDisable() {
    Object().SetActive(false);
}
