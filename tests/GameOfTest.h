#pragma once

#include "net/GameStatus.h"

/// What the game is doing, as the test says.
class GameOfTest final : public GameStatus {
public:
    GameStateTypes state = GameStateTypes::Menu;
    int quits = 0;

    GameStateTypes CurrentGameState() const override { return state; }
    void ChangeState(GameStateTypes next) override { state = next; }
    void DisableAllBotAi() override {}
    void LeaveMatchmaking() override {}
    void QuitGame(bool, bool) override { quits++; }
    void QuitGameInstantly(bool) override {}
    void ResetAll() override {}
    void AdjustSuddenDeathWithDelay(float) override {}
    bool IsOtherPlayer(std::uint32_t) const override { return false; }
    void TriggerLoginGameEvent() override {}
};
