#include "journeys/screens/MenuScreens.h"

#include "services/UIUpgradeGamePopup.h"
#include "ui/screens/UIManager.h"

static const MenuScreens services = {
    {"UIOptionsPage", [] { UIManager::Instance->Show("UIOptionsPage"); }},
    {"UILanguagePanel", [] { UIManager::Instance->Show("UILanguagePanel"); }},
    {"UICredits", [] { UIManager::Instance->Show("UICredits"); }},
    {"UIWhatsNewPopup", [] { UIManager::Instance->Show("UIWhatsNewPopup"); }},
    {"UIUpgradeGamePopup", [] { UIManager::Instance->Show<UIUpgradeGamePopup>()->SetupPopup(true); }},
};
