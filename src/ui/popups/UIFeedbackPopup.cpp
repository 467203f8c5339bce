#include "ui/popups/UIFeedbackPopup.h"

#include "ui/screens/UIManager.h"

REGISTER(UIFeedbackPopup, UIPopup) {
    Field("tfTitle", &UIFeedbackPopup::TfTitle);
    Field("tfDescription", &UIFeedbackPopup::TfDescription);
    Field("tfContinueLabel", &UIFeedbackPopup::TfContinueLabel);
    FIELDS(btClose);
    METHODS(Signal_OnContinue);
}

void UIFeedbackPopup::Setup(const std::string& titleTag, const std::string& descriptionTag, const std::string& buttonTag,
                            std::function<void()> continueCallback, bool bShowBtClose, bool enableAnimation) {
    if (TfTitle) TfTitle->SetKey(titleTag);
    if (TfDescription) TfDescription->SetKey(descriptionTag);
    if (TfContinueLabel) TfContinueLabel->SetKey(buttonTag);
    onContinueCallback = std::move(continueCallback);
    if (btClose) btClose->SetActive(bShowBtClose);
    showAnimation = enableAnimation;
    if (!showAnimation) FinishShowing();
}

void UIFeedbackPopup::SetupTexts(const std::string& title, const std::string& description, const std::string& button) {
    if (TfTitle) TfTitle->SetText(title);
    if (TfDescription) TfDescription->SetText(description);
    if (TfContinueLabel) TfContinueLabel->SetText(button);
}

void UIFeedbackPopup::Signal_OnContinue() {
    UIManager::Instance->Hide<UIFeedbackPopup>();
}

void UIFeedbackPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    skipAnimation = !showAnimation;
}

void UIFeedbackPopup::InvokeHideEnd() {
    std::function<void()> callback = *onContinueCallback;  // it may set the popup up anew
    if (callback) callback();
    UIPopup::InvokeHideEnd();
}
