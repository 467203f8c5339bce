#include "journeys/screens/MenuScreens.h"

#include "config/player/Earning.h"
#include "luckyshot/UIBoxPrizePopup.h"
#include "rewards/boxes/BoxInfo.h"
#include "rewards/boxes/UIUnlockBoxPopup.h"
#include "rewards/match/UILevelUpPopup.h"
#include "rewards/prizes/UIGenericPrizePopup.h"
#include "rewards/prizes/UIMultiplePrizePopup.h"
#include "ui/screens/UIManager.h"

static const MenuScreens rewards = {
    {"UIUnlockBoxPopup",
     [] {
         UIManager::Instance->Get<UIUnlockBoxPopup>()->Setup(1);
         UIManager::Instance->Show<UIUnlockBoxPopup>();
     }},
    {"UIOddsInfoPopup", [] { UIManager::Instance->Show<UIOddsInfoPopup>()->Setup("shop_boxes", "options_odds", "options_odds_descr"); }},
    {"UILevelUpPopup",
     [] {
         UIManager::Instance->Get<UILevelUpPopup>()->SetupReward(5, std::make_shared<Earning>(8000, 250));
         UIManager::Instance->Show<UILevelUpPopup>();
     }},
    {"UIGenericPrizePopup",
     [] {
         UIManager::Instance->Get<UIGenericPrizePopup>()->Setup({"promo_acquisition_title", 1'250'000, false, 8000});
         UIManager::Instance->Show<UIGenericPrizePopup>();
     }},
    {"UIMultiplePrizePopup",
     [] {
         UIManager::Instance->Show<UIMultiplePrizePopup>()->Setup(
             {BoxItem::Make(8000, 1'250'000), BoxItem::Make(8001, 300), BoxItem::Make(6, 1), BoxItem::Make(502, 1)}, {}, true);
     }},
    {"UIBoxPrizePopup",
     [] {
         UIManager::Instance->Get<UIBoxPrizePopup>()->SetupPopup(3002, false);
         UIManager::Instance->Show<UIBoxPrizePopup>();
     }},
};
