#include "config/player/Earning.h"
#include "config/player/ProductIdsMapper.h"
#include "journeys/screens/MenuScreens.h"
#include "luckyshot/UIBoxPrizePopup.h"
#include "protocol/Boxes.h"
#include "rewards/boxes/BoxInfo.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/boxes/UIUnlockBoxPopup.h"
#include "rewards/match/UILevelUpPopup.h"
#include "rewards/prizes/UIGenericPrizePopup.h"
#include "rewards/prizes/UIMultiplePrizePopup.h"
#include "ui/screens/UIManager.h"

static const std::vector<golf::user_timed_bag> boxes = {
    {.slot = 1, .status = golf::user_timed_bag::collected, .id = 3101},
    {.slot = 2, .status = golf::user_timed_bag::ready, .id = 3101},
    {.slot = 3, .status = golf::user_timed_bag::waiting, .id = 3103, .seconds_remaining = 7265},
    {.slot = 4, .status = golf::user_timed_bag::collected, .id = 3102},
};

static const MenuScreens rewards = {
    {"UIUnlockBoxPopup",
     [] {
         BoxesManager::Instance()->InitTimedBoxes(boxes, 0);
         UIManager::Instance->Show<UIUnlockBoxPopup>()->Setup(0);
     }},
    {"UIMain_fasterBoxes", [] { BoxesManager::Instance()->InitTimedBoxes(boxes, 7200); }},
    {"UIUnlockBoxPopup_faster",
     [] {
         BoxesManager::Instance()->InitTimedBoxes(boxes, 7200);
         UIManager::Instance->Show<UIUnlockBoxPopup>()->Setup(2);
     }},
    {"UIOddsInfoPopup", [] { UIManager::Instance->Show<UIOddsInfoPopup>()->Setup("shop_boxes", "options_odds", "options_odds_descr"); }},
    {"UILevelUpPopup",
     [] {
         UIManager::Instance->Get<UILevelUpPopup>()->SetupReward(5, std::make_shared<Earning>(8000, 250));
         UIManager::Instance->Show<UILevelUpPopup>();
     }},
    {"UIGenericPrizePopup",
     [] {
         UIManager::Instance->Get<UIGenericPrizePopup>()->Setup({"promo_acquisition_title", BoxItem::Make(8000, 1'250'000)});
         UIManager::Instance->Show<UIGenericPrizePopup>();
     }},
    {"UIGenericPrizePopup_box",
     [] {
         UIManager::Instance->Get<UIGenericPrizePopup>()->Setup({"gift_facebook_login_title", BoxItem::Make(3101, 1)});
         UIManager::Instance->Show<UIGenericPrizePopup>();
     }},
    {"UIMultiplePrizePopup",
     [] {
         UIManager::Instance->Show<UIMultiplePrizePopup>()->Setup(
             {BoxItem::Make(8000, 1'250'000), BoxItem::Make(8001, 300), BoxItem::Make(ProductIdsMapper::Frame, 1), BoxItem::Make(9000, 3),
              BoxItem::Make(6, 1), BoxItem::Make(502, 1)},
             {}, true);
     }},
    {"UIBoxPrizePopup",
     [] {
         UIManager::Instance->Get<UIBoxPrizePopup>()->SetupPopup(3002, false);
         UIManager::Instance->Show<UIBoxPrizePopup>();
     }},
};
