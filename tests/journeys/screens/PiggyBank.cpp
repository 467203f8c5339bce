#include "journeys/screens/MenuScreens.h"
#include "ui/screens/UIManager.h"

static const MenuScreens piggyBank = {
    {"UIPiggyBankPopup", [] { UIManager::Instance->Show("UIPiggyBankPopup"); }},
    {"UIPiggyBankEarnedPopup", [] { UIManager::Instance->Show("UIPiggyBankEarnedPopup"); }},
    {"UIPiggyBankInfoBagPopup", [] { UIManager::Instance->Show("UIPiggyBankInfoBagPopup"); }},
};
