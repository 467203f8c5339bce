#include "net/login/UILoginPage.h"

#include "net/login/GolfLoginFlow.h"
#include "net/screens/UINetworkPopup.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UILoginPage, UIPage) {
    FIELDS(androidLoginButtonsContainer, iosLoginButtonsContainer, PlayAsGuestButton);
    METHODS(OnBtGuestLoginRelease, OnBtFacebookLoginRelease, OnBtAppleLoginRelease);
}

void UILoginPage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    UIManager& screens = *UIManager::Instance;
    const bool isChoiceHidden = screens.FindShown("UINetworkPopup") && !UINetworkPopup::banned;  // that popup leads on
    const bool hasApple = GolfLoginFlow::Instance()->CanSeeAppleLogin();
    if (PlayAsGuestButton) PlayAsGuestButton->SetActive(!isChoiceHidden);
    if (androidLoginButtonsContainer) androidLoginButtonsContainer->SetActive(!isChoiceHidden && !hasApple);
    if (iosLoginButtonsContainer) iosLoginButtonsContainer->SetActive(!isChoiceHidden && hasApple);
    for (const char* ofMenu : {"UIHeader", "UIFooter"}) screens.Hide(ofMenu);
    AppStateManager::Change(StateManager::State::Login_Page);
}

void UILoginPage::OnBtGuestLoginRelease() {
    GolfLoginFlow::Instance()->LoginAsGuest();
}
void UILoginPage::OnBtFacebookLoginRelease() {
    GolfLoginFlow::Instance()->LoginWithFacebook();
}
void UILoginPage::OnBtAppleLoginRelease() {
    GolfLoginFlow::Instance()->LoginWithApple();
}
