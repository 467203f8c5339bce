#include "engine/physics/Physics.h"
#include "flow/states/GameState.h"
#include "gameplay/match/Match.h"

void GameStateLogin::OnEnter() {
    if (Match* match = Match::Instance()) match->ClearPlayersAndEffects();
    Physics::SetSimulating(false);
}
