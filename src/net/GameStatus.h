#pragma once

#include <cstdint>

#include "config/GameplayTypes.h"
#include "core/scene/Manager.h"
#include "engine/data/Enumeration.h"
#include "ui/RoomsAbove.h"

enum class GameStateTypes { Menu, Playing, PlayingRush, PlayingStandard, Reward, PlayingTutorial, PlayingLuckyShot, Login };
VALUE_NAMES(GameStateTypes, Menu, Playing, PlayingRush, PlayingStandard, Reward, PlayingTutorial, PlayingLuckyShot, Login)

/// What the game is doing, for every room below the match flow. GameManager is the one that there is; null before the main scene.
class GameStatus : public Manager<GameStatus>, public IMatchState {
public:
    // Of the session: both are cleared when a login starts.
    bool SessionStateArrived = false;  // the features have taken in their part of the session
    bool UserInfoArrived = false;      // the player's own profile is known

    // Of the match
    bool IsStartedPlaying = false;    // a match has been formed and is not over
    bool HasMatchBegun = false;       // the server has said so of the last one that was formed
    bool IsMatchWithAllBots = false;  // every other participant is played by this client
    bool IsFriendMatch = false;
    GameplayTypes SelectedGameplayType = GameplayTypes::standard;  // of the match that runs, or that is about to be asked for
    double StartMatchTime = 0;                                     // on the real clock

    virtual GameStateTypes CurrentGameState() const = 0;
    /// Also false where there is no game, as on a course that is being made.
    static bool Is(GameStateTypes state) { return Instance() && Instance()->CurrentGameState() == state; }
    virtual void ChangeState(GameStateTypes next) = 0;

    /// The practice hole of a new player is still to be played.
    virtual bool IsInFirstTutorial() const { return false; }

    /// Not in the tutorial's match.
    bool IsPlaying() const { return IsPlayingMatches() || CurrentGameState() == GameStateTypes::PlayingLuckyShot; }
    bool IsPlayingMatches() const;
    bool IsInReward() const { return CurrentGameState() == GameStateTypes::Reward; }
    bool IsOffgame() const override { return CurrentGameState() == GameStateTypes::Menu || IsInReward(); }

    // What the connection asks of the match
    virtual void DisableAllBotAi() = 0;
    virtual void LeaveMatchmaking() = 0;
    /// Tells the server and returns to the menu in the background.
    virtual void QuitGame(bool withFade, bool evaluateInterstitial) = 0;
    /// The same at once; the state becomes Menu only when asked.
    virtual void QuitGameInstantly(bool gotoOffgame) = 0;
    virtual void ResetAll() = 0;
    virtual void AdjustSuddenDeathWithDelay(float seconds) = 0;
    /// This match player id names a participant who isn't the local player.
    virtual bool IsOtherPlayer(std::uint32_t matchId) const = 0;

    /// Raises the game event of a login.
    virtual void TriggerLoginGameEvent() = 0;

    void OnWake() override;
};
