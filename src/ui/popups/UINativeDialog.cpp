#include "ui/popups/UINativeDialog.h"

#include "core/time/TimeManager.h"
#include "ui/screens/UIManager.h"
#include "ui/widgets/UIEnhancedButton.h"

REGISTER(UINativeDialog, UISharedObject) {
    FIELDS(tfTitle, tfMessage, Header, btAnswer, Column);
}

void UINativeDialog::Present(const NativeDialog::Question& question, Answered answered) {
    UINativeDialog* dialog = UIManager::Instance->Get<UINativeDialog>();
    dialog->waiting->push_back({question, std::move(answered)});
    if (!dialog->Object().IsActive()) UIManager::Instance->Show<UINativeDialog>();
}

void UINativeDialog::OnWake() {
    UISharedObject::OnWake();
    BaseOffset = OffsetType::Fader + 1;
    btAnswer->Object().SetActive(false);
}

void UINativeDialog::InvokeShowStart() {
    const NativeDialog::Question& question = waiting->front().question;
    tfTitle->SetText(question.title);
    Header->SetActive(!question.title.empty());
    tfMessage->SetText(question.message);
    for (const Ref<Button>& old : answers) old->Object().Destroy();
    answers.clear();
    const bool isColumn = question.buttons.size() > 2;
    btAnswer->Object().Parent()->SetActive(!isColumn);
    Column->SetActive(isColumn);
    // Two answers look as in every question of the game. Of more, the first is the refusal and stands below the others.
    const size_t main = isColumn ? question.buttons.size() - 1 : 0, refusal = isColumn ? 0 : 1;
    for (size_t i = question.buttons.size(); i-- > 0;) AddAnswer(question.buttons[i], i == main ? "green" : i == refusal ? "red" : "blue");

    skipAnimation = question.pausesGame;  // its clips would stand still, too
    if (question.pausesGame) {
        TimeManager::Instance()->MasterSource()->Pause();
        UIEnhancedButton::ForgetClicks();
    }
    UISharedObject::InvokeShowStart();
}

void UINativeDialog::AddAnswer(const std::string& text, const std::string& look) {
    Button& button = SceneObject::Clone(*btAnswer, Column->IsActiveSelf() ? Column.Get() : btAnswer->Object().Parent());
    button.Get<ButtonLook>()->SetLook(look);
    button.Object().FindDeep("label")->Get<Text>()->SetText(text);
    button.Object().SetActive(true);
    button.Clicked.Do(this, [this, text] { Choose(text); });
    answers.push_back(&button);
}

void UINativeDialog::OnBackButton() {
    if (!waiting->empty()) Choose(waiting->front().question.buttons.front());
}

void UINativeDialog::Choose(const std::string& text) {
    if (!IsShown() || waiting->empty()) return;
    Asked asked = std::move(waiting->front());
    waiting->pop_front();
    if (asked.question.pausesGame) TimeManager::Instance()->MasterSource()->Resume();
    UIManager::Instance->Hide<UINativeDialog>();
    if (asked.answered) asked.answered(text);
}

void UINativeDialog::InvokeHideEnd() {
    UISharedObject::InvokeHideEnd();
    if (!waiting->empty()) UIManager::Instance->Show<UINativeDialog>();
}
