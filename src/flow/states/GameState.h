#pragma once

#include <map>
#include <memory>

#include "net/GameStatus.h"

/// One mode of the game. Keeps nothing between visits.
class GameState : public Tracked {
public:
    virtual void OnEnter() {}
    virtual void OnExit() {}
};

/// The player signs in.
class GameStateLogin final : public GameState {
public:
    void OnEnter() override;
};

/// The player is in the menus.
class GameStateMenu final : public GameState {
public:
    void OnEnter() override;
    void OnExit() override;
};

/// Balls are on a course: the practice hole of the tutorial and every match.
class GameStatePlaying : public GameState {
public:
    void OnEnter() override;
    void OnExit() override;

protected:
    /// Now, and with every hole that the course brings.
    void OnStageManagerCurrentHoleAssigned(bool success);
};

class GameStatePlayingLuckyShot final : public GameState {
public:
    void OnEnter() override;
    void OnExit() override;

private:
    void OnStageManagerCurrentHoleAssigned(bool success);
};

/// The result of a match is shown.
class GameStateReward final : public GameState {
public:
    void OnEnter() override;
    void OnExit() override;
};

/// Leaves one mode and enters the next, inside the call that asks for it.
class GameStateHandler final : public Component {
public:
    /// Nothing happens when it is the current one already.
    void ChangeState(GameStateTypes next);
    /// Menu before the first change.
    GameStateTypes CurrentGameStateType() const { return currentGameStateType; }

    void OnWake() override;

private:
    NotCloned<std::map<GameStateTypes, std::shared_ptr<GameState>>> gameStatesByType;
    NotCloned<std::shared_ptr<GameState>> currentGameState;
    GameStateTypes currentGameStateType = GameStateTypes::Menu;
};
