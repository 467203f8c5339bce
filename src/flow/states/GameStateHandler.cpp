#include "flow/states/GameState.h"

REGISTER(GameStateHandler) {}

void GameStateHandler::OnWake() {
    for (GameStateTypes type : AllValues<GameStateTypes>()) (*gameStatesByType)[type] = std::make_shared<GameState>();
    (*gameStatesByType)[GameStateTypes::Menu] = std::make_shared<GameStateMenu>();
    (*gameStatesByType)[GameStateTypes::Login] = std::make_shared<GameStateLogin>();
}

void GameStateHandler::ChangeState(GameStateTypes next) {
    const std::shared_ptr<GameState> state = gameStatesByType->at(next), previous = *currentGameState;
    if (state == previous) return;
    if (previous) previous->OnExit();
    currentGameStateType = next;
    currentGameState = state;
    state->OnEnter();
}

void GameStateHandler::OnFrame() {
    if (const std::shared_ptr<GameState> state = *currentGameState) state->OnUpdate();
}
