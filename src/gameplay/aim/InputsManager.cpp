#include "gameplay/aim/InputsManager.h"

#include "gameplay/state/MatchState.h"
#include "net/GameStatus.h"

REGISTER(InputsManager) {
    Field("InputBall", &InputsManager::InputBall);
    Field("InputCameraCircle", &InputsManager::InputCameraCircle);
    Field("CurrentInputType", &InputsManager::CurrentInputType);
}

void InputsManager::OnStart() {
    SetInputEnabled(true);
}

void InputsManager::SetInputEnabled(bool enabled) {
    isInputEnabled = enabled;
    if (MatchState* match = MatchState::Instance()) match->IsInputEnabled = enabled;
    if (InputBall) InputBall->SetInputEnabled(enabled);
    if (InputCameraCircle) InputCameraCircle->SetInputEnabled(enabled);
}

bool InputsManager::IsBlocked(bool ownSwitch) {
    if (!ownSwitch) return true;
    const MatchState* match = MatchState::Instance();
    if (match && (match->IsInPauseMenu || match->SuddenDeathTimerEnded)) return true;
    const GameStatus* game = GameStatus::Instance();
    return game && !game->IsPlaying() && game->CurrentGameState() != GameStateTypes::PlayingTutorial;
}
