#include "ui/popups/UIFeedbackMessage.h"

#include "core/text/Translation.h"
#include "ui/popups/ShopParticles.h"
#include "ui/screens/UIManager.h"

REGISTER(UIFeedbackMessage, UIPopup) {
    FIELDS(tfFeedback);
    METHODS(Signal_OnClose);
}

void UIFeedbackMessage::Say(const std::string& key) {
    UIManager::Instance->Get<UIFeedbackMessage>()->Setup(key, true);
    UIManager::Instance->Show<UIFeedbackMessage>();
}

void UIFeedbackMessage::Setup(const std::string& feedBackMessage, bool toLocalize) {
    feedback = toLocalize ? Translation::Text(feedBackMessage) : feedBackMessage;
}

void UIFeedbackMessage::Setup(const std::string&, const std::string& feedBackMessage, bool toLocalize) {
    Setup(feedBackMessage, toLocalize);
    if (tfFeedback) tfFeedback->SetText(feedback);
}

void UIFeedbackMessage::OnWake() {
    UIPopup::OnWake();
    BaseOffset = OffsetType::SpecialNotice;
}

void UIFeedbackMessage::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    if (tfFeedback) tfFeedback->SetText(feedback);
    ShopParticles::Stop();
}

void UIFeedbackMessage::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    ShopParticles::Play();
}

void UIFeedbackMessage::Signal_OnClose() {
    UIManager::Instance->Hide<UIFeedbackMessage>();
}
