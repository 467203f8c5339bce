#include "gameplay/GameplaySession.h"

#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/BallPowerManager.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"

void GameplaySession::InitializeBallPowers() {
    if (BallPowerManager* powers = BallPowerManager::Instance()) powers->initialize();
}

void GameplaySession::InitializeThePlayer(const std::string& displayName) {
    const Match* match = Match::Instance();
    if (match && match->ThePlayer) match->ThePlayer->InitializeThePlayer(0, displayName);
}

void GameplaySession::TakePayingUser(bool isPaying) {
    GolfPlayer::IsPayingUser = isPaying;
}

void GameplaySession::LeaveCourse() {
    if (Match* match = Match::Instance()) match->SetPlayerEnabled(false);
    if (InputsManager* inputs = InputsManager::Instance()) inputs->SetInputEnabled(false);
}
