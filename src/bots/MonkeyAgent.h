#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "bots/MonkeyBrain.h"
#include "bots/MonkeyDatabase.h"
#include "config/GameplayTypes.h"
#include "core/scene/FSM.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/Hole.h"
#include "gameplay/state/RoomsAbove.h"

class MonkeyAgent;
class StateActionLearning;

enum class MonkeyMode { Learning, Testing, Playing };
VALUE_NAMES(MonkeyMode, Learning, Testing, Playing)

struct MonkeyAgentInfo {
    BotLevel Level = BotLevel::tutorial;
    int RecordId = 0, RecordShotsCount = 0, CurrentShotsCount = 0;
};

/// Waits as long as people do, and then takes the next recorded shot.
class StateAction : public FSMState<MonkeyAgent> {
public:
    using FSMState::FSMState;
    void OnStateEnter() override;
    void OnStateUpdate() override;

protected:
    virtual void ComputeTime() = 0;
    /// Nothing happens in this frame, not even the countdown.
    virtual bool MustExitUpdate() = 0;
    /// The recording is used up: true when it has failed for that.
    virtual bool ChecksToDiscardFromTesting() { return false; }
    virtual void SaveSurvivalShot(float /*force*/, const Vector3& /*direction*/) {}

    float time = 0;  // seconds until the next shot

private:
    bool AreObstaclesAsRecorded(const MonkeyShot& shot);
    void ShootRecorded(const MonkeyShot& shot);
    void ShootAtCup();
    void Shoot(float force, const Vector3& direction);

    float additionalObstaclesThreshold = 0;
};

/// In a match.
class StateActionPlaying final : public StateAction {
public:
    using StateAction::StateAction;

protected:
    void ComputeTime() override;
    bool MustExitUpdate() override;

private:
    void ComputeTimeInRush(float distance);
    void ComputeTimeInStandard(float distance);

    GameplayTypes gameMode = GameplayTypes::none;  // until the match is seen playing
    bool isPlaying = false;
};

/// The ball flies and rolls.
class StateWait final : public FSMState<MonkeyAgent> {
public:
    using FSMState::FSMState;
};

/// Plays the ball of a participant, hole by hole, from shots that were recorded before. In a match the server hands it over; outside one
/// the same agent learns shots and tests them (MonkeyAcademy).
class MonkeyAgent : public FSM, public IBotAgent {
public:
    BotLevel Type = BotLevel::tutorial;
    MonkeyMode Mode = MonkeyMode::Playing;
    bool SnapPositionOnShoot = true;
    float additionalObstaclesThresholdSpeed = 1 / 30.0f;  // a second, while it waits for an obstacle

    // While it learns or tests, see MonkeyAcademy
    MonkeyDatabase* Database = nullptr;  // what it fills
    Event<MonkeyAgent*> DiscardedFromLearning, DiscardedFromTesting, HoleReached;

    // IBotAgent
    bool IsPlaying() const override { return IsEnabled(); }
    bool IsAuthoring() const override { return Mode != MonkeyMode::Playing; }
    void OnChangeOwnershipReceived(const golf::ownership_info& ball) override;
    void Disable() override;
    void SimulateFuturePosition(int milliseconds) override;

    MonkeyAgentInfo GetInfo() const;
    bool HasCompletedShootout() const { return shotIndex > 0; }
    GolfPlayer& GetGolfPlayer() const { return *player; }
    /// Along the ground, from the ball.
    Vector3 GetPlanarDistanceFromHoleVector() const;

    Event<MonkeyAgent*, const MonkeyRecordShootout&> ShootoutCompleted;

    void OnStart() override;
    void OnDisable() override;
    void OnLateFrame() override;

    // What its states work with
    const MonkeyBrain* Brain = nullptr;
    std::optional<MonkeyRecord> Record;  // what it plays; none when there is nothing to play
    MonkeyRecordShootout RecordShootout;
    std::vector<Ref<MovingElementTrigger>> movingElementTriggers;
    int shotIndex = 0;  // of the next recorded shot
    float totalDistanceError = 0;
    bool shouldHurryUp = false, firstTimePlaying = true;

    Hole* CurrentHole() const { return hole.Get(); }
    int HolePar() const { return holePar; }
    bool IsInCup() const { return isInHole; }
    void Act() { SwitchState(action->get()); }
    void Wait() { SwitchState(&wait); }

    /// Goes to its start and begins, outside a match.
    void Begin();

private:
    void Init(int recordId, int holeId, bool isOwnershipChanged, BotLevel database);
    void InitOnNextHole(int recordId, BotLevel database);
    void FindObstacles();
    void Listen();
    void OnAllHolesLoaded(bool succeeded);
    void OnBeginHoleReached();
    void OnStopped();
    void OnEndHoleReached();

    void ChooseRecord();
    void ResumeRecord(int recordId, BotLevel database);
    void ChooseShootoutRecord();
    void Take(const MonkeyRecord& record, BotLevel announcedLevel);
    void SetClubPower(const MonkeyBrain& brain);
    void CompleteShootout();

    Ref<GolfPlayer> player;
    Ref<Hole> hole;
    int holePar = 0;
    bool isInHole = false;  // outside matches
    NotCloned<std::unique_ptr<IState>> action;
    StateActionLearning* Learning() const;
    StateWait wait{this};
};
