#include "ui/popups/UIFeedbackButtonsPopup.h"

#include "ui/screens/UIManager.h"

REGISTER(UIFeedbackButtonsPopup, UIPopup) {
    Field("tfDescription", &UIFeedbackButtonsPopup::TfDescription);
    Field("tfYesButtonLabel", &UIFeedbackButtonsPopup::TfYesButtonLabel);
    Field("tfNoButtonLabel", &UIFeedbackButtonsPopup::TfNoButtonLabel);
    FIELDS(tfTitle, Header);
    METHODS(Signal_OnYes, Signal_OnNo);
}

void UIFeedbackButtonsPopup::SetupAndShow(const std::string& descriptionTag, const std::string& yesBtnTag, const std::string& noBtnTag,
                                          Callback yesCallback, Callback noCallback, bool useYesOnBackButton, const std::string& titleTag) {
    reference = UIManager::Instance->Show<UIFeedbackButtonsPopup>();
    UIFeedbackButtonsPopup& popup = *reference;
    if (popup.TfDescription) popup.TfDescription->SetKey(descriptionTag);
    if (popup.TfYesButtonLabel) popup.TfYesButtonLabel->SetKey(yesBtnTag);
    if (popup.TfNoButtonLabel) popup.TfNoButtonLabel->SetKey(noBtnTag);
    if (popup.tfTitle) popup.tfTitle->SetKey(titleTag);
    if (popup.Header) popup.Header->SetActive(!titleTag.empty());
    popup.yesCallback = std::move(yesCallback);
    popup.noCallback = std::move(noCallback);
    popup.useYesOnBackButton = useYesOnBackButton;
}

void UIFeedbackButtonsPopup::Answer(Callback callback) {
    if (IsAnimating()) return;
    UIManager::Instance->Hide<UIFeedbackButtonsPopup>();
    if (callback) callback();
}

void UIFeedbackButtonsPopup::OnBackButton() {
    if (useYesOnBackButton)
        Signal_OnYes();
    else
        Signal_OnNo();
}
