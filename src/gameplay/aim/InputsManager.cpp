#include "gameplay/aim/InputsManager.h"

#include "gameplay/aim/AimedBall.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/state/MatchState.h"
#include "net/GameStatus.h"

REGISTER(InputsManager) {
    FIELDS(InputBall, InputCameraCircle, CurrentInputType);
}

void InputsManager::OnStart() {
    SetInputEnabled(true);
    if (GolfPlayer* player = AimedBall::Player()) player->OnShootoutCompletedEvent.Once(this, &InputsManager::OnShootoutCompleted);
}

/// Out of time: the ball says so to the match, which nobody else would pass on to a finger that still draws back.
void InputsManager::OnShootoutCompleted(std::uint32_t) {
    if (const MatchState* match = MatchState::Instance(); match && !match->IsInputEnable) SetInputEnabled(false);
}

void InputsManager::SetInputEnabled(bool enabled) {
    isInputEnabled = enabled;
    if (MatchState* match = MatchState::Instance()) match->IsInputEnable = enabled;
    if (InputBall) InputBall->SetInputEnabled(enabled);
    if (InputCameraCircle) InputCameraCircle->SetInputEnabled(enabled);
}

Vector2 InputsManager::CircleClamp(Vector2 position, Vector2 center, float radius) {
    const Vector2 way = position - center;
    return way.Length() <= radius ? position : center + way.Normalized() * radius;
}

bool InputsManager::CanNotUseInput(bool ownSwitch) {
    if (!ownSwitch) return true;
    const MatchState* match = MatchState::Instance();
    if (match && (match->IsInPauseMenu || match->SuddenDeathTimerEnded)) return true;
    const GameStatus* game = GameStatus::Instance();
    return game && !game->IsPlaying() && game->CurrentGameState() != GameStateTypes::PlayingTutorial;
}
