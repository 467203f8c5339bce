#include "flow/tutorial/UITutorialIngamePage.h"

#include "core/text/Translation.h"
#include "engine/canvas/RectPlace.h"
#include "gameplay/aim/AimedBall.h"
#include "services/GolfBackButton.h"
#include "ui/screens/UIManager.h"

REGISTER(UITutorialIngamePage, UIPage) {
    FIELDS(tfMessage, tfTapToContinue, textAnimation, handAnimation);
}

void UITutorialIngamePage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    UIManager::Instance->Hide("UISharedBackground");
    tfTapToContinue->Object().SetActive(false);
    HideMessage();
    HideHandAnim();
}

void UITutorialIngamePage::OnBackButton() {
    GolfBackButton::QuitGame();
}

void UITutorialIngamePage::DisplayMessage(const std::string& text) {
    textAnimation->SetActive(true);
    tfMessage->SetText(text);
}

/// On the ball, from where it draws back.
void UITutorialIngamePage::DisplayHandAnim() {
    handAnimation->SetActive(true);
    if (const GolfPlayer* player = AimedBall::Player())
        RectPlace::Of(*handAnimation).SetAnchoredPosition(RectPlace::Of(Object()).FromScreen(AimedBall::OnScreen(*player)));
}

void UITutorialIngamePage::DisplayTapToContinue() {
    tfTapToContinue->Object().SetActive(true);
    tfTapToContinue->SetText(Translation::Text("tutorial_tap_to_continue"));
}
