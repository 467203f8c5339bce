#include "ui/popups/WaitingPopupService.h"

#include "ui/popups/UIWaitingPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(WaitingPopupService) {}

void WaitingPopupService::OnWake() {
    ServeRoomsBelow<IWaitingPopup>(this);
}

void WaitingPopupService::Show(const std::string& message) {
    if (!UIManager::Instance) return;
    UIManager::Instance->Get<UIWaitingPopup>()->Setup(message);
    UIManager::Instance->Show<UIWaitingPopup>();
}

void WaitingPopupService::Hide() {
    if (UIManager::Instance) UIManager::Instance->Hide<UIWaitingPopup>();
}
