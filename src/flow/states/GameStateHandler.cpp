#include "flow/states/GameState.h"

REGISTER(GameStateHandler) {}

void GameStateHandler::OnWake() {
    using enum GameStateTypes;
    for (GameStateTypes type : {Playing, PlayingRush, PlayingStandard, PlayingTutorial})
        (*gameStatesByType)[type] = std::make_shared<GameStatePlaying>();
    (*gameStatesByType)[Login] = std::make_shared<GameStateLogin>();
    (*gameStatesByType)[Menu] = std::make_shared<GameStateMenu>();
    (*gameStatesByType)[PlayingLuckyShot] = std::make_shared<GameStatePlayingLuckyShot>();
    (*gameStatesByType)[Reward] = std::make_shared<GameStateReward>();
}

void GameStateHandler::ChangeState(GameStateTypes next) {
    const std::shared_ptr<GameState> state = gameStatesByType->at(next), previous = *currentGameState;
    if (state == previous) return;
    if (previous) previous->OnExit();
    currentGameStateType = next;
    currentGameState = state;
    state->OnEnter();
}
