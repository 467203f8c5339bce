#include "luckyshot/LuckyShotSession.h"

#include "luckyshot/LuckyShotManager.h"
#include "protocol/Request.h"

void LuckyShotSession::TakeStatus(const golf::session_state& state) {
    LuckyShotManager* manager = LuckyShotManager::Instance();
    if (!manager) return;
    manager->OnSessionStateReceived();
    if (state.lucky_shot_status) manager->OnDataReceived(*state.lucky_shot_status);
}

bool LuckyShotSession::IsTriggeredAtStartup(int minSession) {
    const LuckyShotManager* manager = LuckyShotManager::Instance();
    return manager && minSession >= 0 && manager->LuckyShotIsTriggeredAtStartup() && manager->SessionCounter() >= minSession;
}

void LuckyShotSession::RequestStatus() {
    if (LuckyShotManager* manager = LuckyShotManager::Instance()) manager->RequestUpdate();
}

bool LuckyShotSession::HasStatus() {
    return LuckyShotManager::UpdateArrived;
}

bool LuckyShotSession::IsFreeShotAvailable() {
    const LuckyShotManager* manager = LuckyShotManager::Instance();
    return manager && manager->IsFreeShotAvailable();
}

void LuckyShotSession::Unlock() {
    LuckyShotManager::IsLocked = false;
}

void LuckyShotSession::StartGame() {
    if (LuckyShotManager* manager = LuckyShotManager::Instance()) manager->StartGameLuckyShot();
}

bool LuckyShotSession::IsPlaying() {
    return LuckyShotManager::Instance() && LuckyShotManager::Instance()->Game().IsRunning();
}
