#pragma once

#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"

class UIObject;
class GameStateHandler;

/// Owns the modes of the game and the match. Wakes with the main scene and signs the player in.
class GameManager final : public GameStatus {
public:
    static GameManager* Instance();

    GameStateTypes CurrentGameState() const override;
    void ChangeState(GameStateTypes next) override;
    bool IsInTutorial() const override;
    bool IsInFirstTutorial() const override;
    bool ShowsLuckyShotAtStartup() const override;

    /// Chooses the first page of the menus, once the player has a session and the game has started up.
    void OpenFirstPage();

    void DisableAllBotAi() override;
    bool IsOtherPlayer(std::uint32_t matchId) const override;
    void AdjustSuddenDeathWithDelay(float seconds) override;

    // Leaving a match
    void LeaveMatchmaking() override;
    void QuitGame(bool withFade, bool evaluateInterstitial) override;
    void QuitGameInstantly(bool gotoOffgame) override;
    /// The practice hole, of which the server knows nothing.
    void QuitGameForTutorial();
    void ResetAll() override;

    void TriggerLoginGameEvent() override;

    void OnWake() override;
    void OnStart() override;
    void OnFrame() override;

private:
    Routine EnterAndLoadMenu(Ref<UIObject> oldPage);
    Routine Quit(bool withFade, bool mayShowAd);
    Routine CoverMatch(bool withFade);
    Routine LeaveForMenus(bool withFade);
    /// Whatever the match was about to do doesn't happen any more.
    void EndMatch();
    void OnConnectionStateChange(GolfNetworkManager::ConnectionEvaluatorState state);
    /// The connection is closed for good.
    void OnConnectionEnded();

    Ref<GameStateHandler> gameState;
    RoutineHandle firstPage, quitting;
};
