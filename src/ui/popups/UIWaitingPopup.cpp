#include "ui/popups/UIWaitingPopup.h"

REGISTER(UIWaitingPopup, UIPopup) {
    FIELDS(tfFeedback);
}
REGISTER(UIInputBlockingPopup, UIPopup) {}

void UIWaitingPopup::Setup(const std::string& newMessage) {
    message = newMessage;
    if (IsShown() && tfFeedback) tfFeedback->SetText(message);
}

void UIWaitingPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    if (tfFeedback) tfFeedback->SetText(message);
}
