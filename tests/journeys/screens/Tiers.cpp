#include "journeys/screens/MenuScreens.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "net/GameStatus.h"
#include "seasons/tiers/TierStarterKitsManager.h"
#include "seasons/tiers/UIStarterKitPopup.h"
#include "ui/screens/UIManager.h"

namespace {

void ShowTiers(GameplayTypes type) {
    GameStatus::Instance()->SelectedGameplayType = type;
    UIManager::Instance->Show("UITiersPage");
}

void OfferStarterKit() {
    constexpr int tier = 3;
    TierStarterKitsManager& kits = *TierStarterKitsManager::Instance();
    kits.StartPromo(ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(tier)->StarterKitId);
    kits.CheckBundlesToDownload();
    kits.NotifyUse();
    UIManager::Instance->Get<UIStarterKitPopup>()->SetupPopup(tier);
    UIManager::Instance->Show<UIStarterKitPopup>();
}

}  // namespace

static const MenuScreens tiers = {
    {"UITiersPage", [] { ShowTiers(GameplayTypes::standard); }},
    {"UITiersPage_rush", [] { ShowTiers(GameplayTypes::rush); }},
    {"UIStarterKitPopup", OfferStarterKit},
};
