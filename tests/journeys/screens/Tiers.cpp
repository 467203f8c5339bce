#include "journeys/screens/MenuScreens.h"

#include "net/GameStatus.h"
#include "seasons/tiers/UIStarterKitPopup.h"
#include "ui/screens/UIManager.h"

namespace {

void ShowTiers(GameplayTypes type) {
    GameStatus::Instance()->SelectedGameplayType = type;
    UIManager::Instance->Show("UITiersPage");
}

}  // namespace

static const MenuScreens tiers = {
    {"UITiersPage", [] { ShowTiers(GameplayTypes::standard); }},
    {"UITiersPage_rush", [] { ShowTiers(GameplayTypes::rush); }},
    {"UIStarterKitPopup",
     [] {
         UIManager::Instance->Get<UIStarterKitPopup>()->SetupPopup(1);
         UIManager::Instance->Show<UIStarterKitPopup>();
     }},
};
