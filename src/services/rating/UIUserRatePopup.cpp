#include "services/rating/UIUserRatePopup.h"

#include "ui/screens/UIManager.h"

REGISTER(UIUserRatePopup, UIPopup) {
    FIELDS(Header, TfTitle, TfDescription, TfYesButtonLabel, TfNoButtonLabel);
    METHODS(Signal_OnYes, Signal_OnNo);
}

void UIUserRatePopup::SetupAndShow(const Question& question, std::function<void(bool)> answered) {
    UIUserRatePopup& popup = *UIManager::Instance->Get<UIUserRatePopup>();
    if (popup.IsHiding()) popup.HideAtOnce();  // the last question gets its own answer
    popup.answered = std::move(answered);
    popup.Header->SetActive(!question.title.empty());
    popup.TfTitle->SetText(question.title);
    popup.TfDescription->SetText(question.text);
    popup.TfYesButtonLabel->SetText(question.yes);
    popup.TfNoButtonLabel->SetText(question.no);
    UIManager::Instance->Show(popup);
}

void UIUserRatePopup::Answer(bool yes) {
    if (IsAnimating()) return;
    const std::function<void(bool)> tell = std::exchange(answered, {});
    UIManager::Instance->Hide(*this);
    if (tell) tell(yes);
}

/// Taken away by something else: no answer is a no.
void UIUserRatePopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    if (const std::function<void(bool)> tell = std::exchange(answered, {})) tell(false);
}
