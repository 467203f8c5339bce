#include "progression/ProgressionSession.h"

#include "progression/achievements/AchievementsManager.h"
#include "progression/badges/BadgesManager.h"
#include "progression/collections/GolfCollectionsManager.h"
#include "progression/missions/GolfMissionsManager.h"
#include "protocol/Request.h"

void ProgressionSession::InitializeBadges() {
    BadgesManager::Instance()->Initialize();
}

void ProgressionSession::TakeAchievements(const golf::session_state& state) {
    AchievementsManager::Instance()->StartSession(state.achievements, state.achievements_to_collect);
}

void ProgressionSession::StartMissions(bool isNewUser) {
    GolfMissionsManager::Instance()->StartSession(isNewUser);
}

void ProgressionSession::StartCollections(bool isNewUser) {
    if (GolfCollectionsManager* collections = GolfCollectionsManager::Instance()) collections->OnSessionStateReceived(isNewUser);
}
