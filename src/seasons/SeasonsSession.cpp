#include "seasons/SeasonsSession.h"

#include "seasons/leaderboards/LeaderboardsManager.h"
#include "seasons/pass/SeasonManager.h"
#include "tiers/TierStarterKitsManager.h"

void SeasonsSession::TakeLeaderboards(const golf::session_state& state) {
    LeaderboardsManager::Instance()->SessionStateReceived(state);
}

void SeasonsSession::StartTierStarterKits() {
    TierStarterKitsManager::GetOrCreate(true)->OnSessionStateReceived();
}

void SeasonsSession::StartSeason(bool isNewUser) {
    SeasonManager::Instance()->OnSessionStateReceived(isNewUser);
}
