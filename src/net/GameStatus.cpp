#include "net/GameStatus.h"

bool GameStatus::IsPlayingMatches() const {
    const GameStateTypes state = CurrentGameState();
    return state == GameStateTypes::Playing || state == GameStateTypes::PlayingRush || state == GameStateTypes::PlayingStandard;
}

void GameStatus::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IMatchState>(this);
}
