#include <algorithm>

#include "journeys/screens/MenuScreens.h"
#include "menu/Menu.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/missions/GolfMissionsManager.h"
#include "progression/missions/MissionNotices.h"
#include "ui/screens/UIManager.h"

static const MenuScreens missions = {
    {"UIAchievementsPopup", [] { Menu::Open("UIAchievementsPopup"); }},
    {"UIAchievementsPopup_reached",
     [] {
         AchievementsManager::Instance()->StartSession({10, 11, 12, 30, 31, 60}, {31});
         Menu::Open("UIAchievementsPopup");
     }},
    {"UIMissionPopup", [] { Menu::Open("UIMissionPopup"); }},
    {"UIMissionPopup_claimed",
     [] {
         const auto& missions = GolfMissionsManager::Instance()->GetStatus()->missions;
         const auto completed = std::ranges::find_if(missions, &ZOMissions::Mission::IsCompleted);
         if (completed != missions.end()) GolfMissionsManager::Instance()->SendClaimMissionPrizeRequest(**completed);
         Menu::Open("UIMissionPopup");
     }},
    {"UIBuyReplaceMissionPopup", [] { Menu::Open("UIBuyReplaceMissionPopup"); }},
    {"UIClaimRewardPopup", [] { Menu::Open("UIClaimRewardPopup"); }},
};
