#include "seasons/SeasonsSession.h"

#include "seasons/tiers/TierStarterKitsManager.h"

void SeasonsSession::StartTierStarterKits() {
    TierStarterKitsManager::GetOrCreate(true)->OnSessionStateReceived();
}
