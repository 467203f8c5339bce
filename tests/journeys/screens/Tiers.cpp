#include "config/ConfigurationHandlers.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "journeys/screens/MenuScreens.h"
#include "matchview/matchmaking/Matchmaking.h"
#include "net/GameStatus.h"
#include "tiers/TierStarterKitsManager.h"
#include "tiers/UIStarterKitPopup.h"
#include "ui/screens/UIManager.h"

namespace {

void ShowTiers(GameplayTypes type) {
    GameStatus::Instance()->SelectedGameplayType = type;
    UIManager::Instance->Show("UITiersPage");
}

void ShowTier(int id) {
    TierChoice::ForceToTierId = id;
    ShowTiers(GameplayTypes::standard);
}

constexpr int tierWithKit = 3;

void OfferStarterKit() {
    TierStarterKitsManager& kits = *TierStarterKitsManager::Instance();
    kits.StartPromo(ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(tierWithKit)->StarterKitId);
    kits.CheckBundlesToDownload();
    kits.NotifyUse();
    UIManager::Instance->Get<UIStarterKitPopup>()->SetupPopup(tierWithKit);
    UIManager::Instance->Show<UIStarterKitPopup>();
}

void ShowTierWithKit() {
    OfferStarterKit();
    UIManager::Instance->Hide<UIStarterKitPopup>();
    ShowTier(tierWithKit);
}

}  // namespace

static const MenuScreens tiers = {
    {"UITiersPage", [] { ShowTier(1); }},   {"UITiersPage_rush", [] { ShowTiers(GameplayTypes::rush); }},
    {"UITiersPage_kit", ShowTierWithKit},   {"UITiersPage_locked", [] { ShowTier(7); }},
    {"UIStarterKitPopup", OfferStarterKit},
};
