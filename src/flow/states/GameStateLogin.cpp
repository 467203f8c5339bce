#include "engine/physics/Physics.h"
#include "flow/game/GameManager.h"
#include "flow/states/GameState.h"

void GameStateLogin::OnEnter() {
    GameManager::Instance()->ClearPlayersAndEffects();
    Physics::SetSimulating(false);
}
