#include "config/texts/LocalizationManager.h"
#include "journeys/screens/MenuScreens.h"
#include "net/screens/UIConnectingPage.h"
#include "net/screens/UINetStats.h"
#include "net/screens/UINetworkPopup.h"
#include "net/screens/UIWaitConnectPopup.h"
#include "ui/screens/UIManager.h"

static const MenuScreens login = {
    {"UIWaitConnectPopup", [] { UIWaitConnectPopup::ShowConnectingMessage(UIWaitConnectPopup::ConnectionSituation::Guest); }},
    {"UINetworkPopup",
     [] {
         UINetworkPopup::mex = LocalizationManager::GetLocaleString("network_error_descr");
         UIManager::Instance->Show<UINetworkPopup>();
     }},
    {"UILoginPage", [] { UIManager::Instance->Show("UILoginPage"); }},
    {"UIConnectingPage", [] { UIConnectingPage::ShowConnectingMessage(); }},
    {"UINetStats",
     [] {
         UINetStats& numbers = *UIManager::Instance->Show<UINetStats>();
         if (!numbers.root->IsActiveSelf()) numbers.SwapVisibility();
     }},
};
