#include "config/texts/LocalizationManager.h"
#include "journeys/screens/MenuScreens.h"
#include "menu/Menu.h"
#include "ui/popups/UIBalloon.h"
#include "ui/popups/UIFeedbackButtonsPopup.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/popups/UIFeedbackPopup.h"
#include "ui/popups/UILoadingScreen.h"
#include "ui/popups/UINativeDialog.h"
#include "ui/popups/UIWaitingPopup.h"
#include "ui/screens/UIManager.h"

static const MenuScreens menus = {
    {"UIMain", [] { UIManager::Instance->Show("UIMain"); }},
    {"UIExtraPopup", [] { UIManager::Instance->Show("UIExtraPopup"); }},
    {"UIComingSoonPopup", [] { UIManager::Instance->Show("UIComingSoonPopup"); }},
    {"UIFeedbackMessage",
     [] {
         UIManager::Instance->Get<UIFeedbackMessage>()->Setup("feedback_error", true);
         UIManager::Instance->Show<UIFeedbackMessage>();
     }},
    {"UIFeedbackButtonsPopup",
     [] { UIFeedbackButtonsPopup::SetupAndShow("feedback_backbutton_quit_confirm", "pausepopup_quit", "menu_cancel", {}); }},
    {"UIFeedbackPopup",
     [] {
         UIManager::Instance->Show<UIFeedbackPopup>()->Setup("coming_soon_title", "coming_soon_description", "menu_continue", {}, true);
     }},
    {"UINativeDialog",
     [] {
         UINativeDialog::Present(
             {"Golf", LocalizationManager::GetLocaleString("feedback_backbutton_quit_confirm"), {"OK", "Cancel"}, false}, [](auto) {});
     }},
    {"UIWaitingPopup", [] { UIManager::Instance->Show<UIWaitingPopup>()->Setup(LocalizationManager::GetLocaleString("menu_updating")); }},
    {"UIBalloon",
     [] {
         UIManager::Instance->Get<UIBalloon>()->Setup("free_rewards_baloon", {0.5f, 5}, 30);
         UIManager::Instance->Show<UIBalloon>();
     }},
    {"UILoadingScreen", [] { UIManager::Instance->Show<UILoadingScreen>()->LoadingUpdate(0.4f); }},
};
