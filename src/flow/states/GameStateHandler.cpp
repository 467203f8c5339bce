#include "engine/data/Log.h"
#include "flow/states/GameState.h"

REGISTER(GameStateHandler) {}

void GameStateHandler::OnWake() {
    for (GameStateTypes type : AllValues<GameStateTypes>()) (*gameStatesByType)[type] = std::make_shared<GameState>();
    (*gameStatesByType)[GameStateTypes::Menu] = std::make_shared<GameStateMenu>();
    (*gameStatesByType)[GameStateTypes::Login] = std::make_shared<GameStateLogin>();
}

void GameStateHandler::ChangeState(GameStateTypes next) {
    const auto found = gameStatesByType->find(next);
    if (found == gameStatesByType->end()) return Log::Error("The game has no state {}", Name(next));
    const std::shared_ptr<GameState> state = found->second, previous = *currentGameState;
    if (state == previous) return;
    if (previous) previous->OnExit();
    currentGameStateType = next;
    currentGameState = state;
    state->OnEnter();
}

void GameStateHandler::OnFrame() {
    if (const std::shared_ptr<GameState> state = *currentGameState) state->OnUpdate();
}
