#pragma once

#include "net/GameStatus.h"

class GameStateHandler;

/// Owns the modes of the game and the match. Wakes with the main scene and signs the player in.
class GameManager final : public GameStatus {
public:
    static GameManager* Instance();

    GameStateTypes CurrentGameState() const override;
    void ChangeState(GameStateTypes next) override;
    bool IsInTutorial() const override;
    bool ShowsLuckyShotAtStartup() const override;

    /// Chooses the first page of the menus, once the player has a session and the game has started up.
    void OpenFirstPage();

    // Participants of a match
    void ClearPlayersAndEffects() {}
    void DisableAllBotAi() override {}
    bool IsOtherPlayer(std::uint32_t /*matchId*/) const override { return false; }

    // Leaving a match
    void LeaveMatchmaking() override;
    void QuitGame(bool withFade, bool evaluateInterstitial) override;
    void QuitGameInstantly(bool gotoOffgame) override;
    void ResetAll() override;
    void AdjustSuddenDeathWithDelay(float /*seconds*/) override {}

    void TriggerLoginGameEvent() override;

    void OnWake() override;
    void OnStart() override;

private:
    Routine EnterAndLoadMenu();
    /// The connection is closed for good.
    void OnConnectionEnded();

    Ref<GameStateHandler> gameState;
    RoutineHandle firstPage;
};
