#include "journeys/screens/MenuScreens.h"
#include "menu/Menu.h"
#include "progression/missions/GolfMissionsManager.h"
#include "progression/missions/MissionNotices.h"
#include "ui/screens/UIManager.h"

static const MenuScreens missions = {
    {"UIAchievementsPopup", [] { Menu::Open("UIAchievementsPopup"); }},
    {"UIMissionPopup", [] { Menu::Open("UIMissionPopup"); }},
    {"UIBuyReplaceMissionPopup", [] { Menu::Open("UIBuyReplaceMissionPopup"); }},
    {"UIClaimRewardPopup", [] { Menu::Open("UIClaimRewardPopup"); }},
};
