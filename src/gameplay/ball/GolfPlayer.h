#pragma once

#include <cstdint>
#include <string>

#include "engine/data/Enumeration.h"
#include "engine/objects/Component.h"
#include "engine/physics/RigidBody.h"

enum class TerrainType;
class BallCollision;
class BallLooks;
class BallPhysics;
class BallRespawn;
class ClubStatHandler;
class Collider;
class Hole;
class IBotAgent;
class PlayerHoleMagnet;
class GameConstantsSO;
namespace golf {
struct ownership_info;
}

/// One participant and the ball that it plays: the local player, a remote one, or a bot.
///
/// This client drives the balls of the local player and of its bots: their shots are made here and told to the server. All other balls
/// replay what the server relays. The ball's object with its body is a child of this one.
class GolfPlayer final : public Component {
public:
    enum class PlayerTypes { Player, Opponent };
    enum class ShootoutStatus { normal, shootout_in_progress, shootout_done };
    enum class ShotTrajectoryType { Simple, Parabolic };

    /// Whose ball this collider belongs to; null for everything else.
    static GolfPlayer* Of(const Collider& collider);
    /// The player has paid once: nothing is taken from the power of those shots. From the session state.
    static inline bool IsPayingUser = false;

    // Who
    std::string UserId, LongUserId, Nickname;
    float CollectionsMultiplier = 0;
    int Level = 0;
    int StartPositionID = 0;  // spawn point, from 0
    std::uint32_t ID() const { return id; }
    const std::string& PlayerDisplayName() const { return Nickname.empty() ? UserId : Nickname; }
    bool IsPlayer() const { return playerType == PlayerTypes::Player && !IsBot(); }      // the human at this screen
    bool IsOpponent() const { return playerType == PlayerTypes::Opponent; }              // bots included
    bool IsBot() const;                                                                  // of this client
    bool IsPlayerOrBot() const { return playerType == PlayerTypes::Player || IsBot(); }  // driven here

    // What it consists of; there from the moment it wakes
    BallCollision& Ground() const { return *ballCollision; }
    BallPhysics& Spin() const { return *ballPhysics; }
    BallLooks& Looks() const { return *looks; }
    BallRespawn& Respawn() const { return *respawn; }
    ClubStatHandler& PlayerClubStatHandler() const { return *clubStats; }
    PlayerHoleMagnet& HoleMagnet() const { return *holeMagnet; }
    IBotAgent* Bot() const;  // null for those who can't be played by one
    RigidBody& BallRigidbody() const { return *ballRigidbody; }
    float BallRadius() const { return ballRadius; }
    /// How this one's ball feels: bots have numbers of their own.
    const GameConstantsSO& Constants() const;

    // A match begins and ends
    bool IsPlaying = false;  // takes part in the match that runs
    void InitializeThePlayer(std::uint32_t id, const std::string& userId);
    void InitializeOpponentData(std::uint32_t id, const std::string& nickname, const std::string& longUserId, float collectionsMultiplier);
    void EnableBotAI(const golf::ownership_info& ball);
    void DisableBotAI();
    void OnGameEnded();
    void OnQuitMatch();  // not OnQuit: that one means that the program closes

    // A hole
    int HoleCounter = 0;  // its place in the match, from 0
    int TotalScore = 0;
    float HoleInTime = 0;   // seconds on finished holes; in a rush, when the last one was finished
    bool IsInHole = false;  // in the cup
    bool hasReachHoleDelayed = false;
    Hole* CurrentHole() const;
    Hole* PrevHole() const;
    /// The current one; where there is no match, the one that stands in the scene.
    Hole* CupToReach() const;
    void MoveToSpawnPoint();
    void OnReachHole(Hole* hole = nullptr);
    void OnReachEndingHole();
    void UpdateHoleCounter();
    bool LastHoleCompleted() const { return lastHoleCompleted; }
    void ResetLastHoleCompleted() { lastHoleCompleted = false; }
    bool HasCompletedAllHoles() const;
    int ShotsCount() const { return shotsCount; }  // on this hole
    int TotalShotsCount() const { return totalShotsCount; }
    void SetShotsCount(int count) { shotsCount = count; }
    float GetMatchTimeFromStartHole() const { return matchTimeFromStartHole; }
    bool IsInHoleTrigger() const;
    void SetTotalScore(int score);
    void SetRank(int rank);
    int GetCurrentRank() const { return currentRank; }
    float DistanceFromGoal() const { return distanceFromGoal; }  // along the hole's ways; infinite in the cup
    float GetDistanceFromCurrentHole() const;
    double GetFlagDistance() const;
    /// "12.34"
    static std::string GetFlagDistanceYardStr(double flagDistance, int decimals = 2);

    // A shot
    float PowMultiplier = 34.2f;
    bool BankShot = false;
    bool CanShoot() const;
    bool BotCanShoot() const;
    void OnShoot(float power, Vector3 direction);
    Vector3 GetInitialVelocity(float power, const Vector3& direction) const;
    bool RecentlyShot() const;
    const Vector3& LastShotPoint() const { return lastSavedPos; }
    const Vector3& LastLookDirection() const { return lastLookDirection; }  // at the last shot, or on the spawn point
    TerrainType ShotFromTerrain() const { return shotFromTerrainType; }

    // Rest, and the others' shots
    bool IsMoving() const;
    void StopMoving(bool forceStop, bool forceGround, bool immediately);
    void MoveInstantly(const Vector3& position, bool forceStop, bool stop);
    void OnShootFromNetwork(const Vector3& velocity, const Vector3& position);
    void OnShootFromNetworkForBot();
    /// Before each physics step: a ball that this client drives comes to rest when it has become slow.
    void StopWhenSlow();
    bool SpeedCheckForStopOnTap() const;
    void OnPondBounce();

    // What holds it. Switching one on wakes the ball.
    void SetIsMagnetized(bool on);
    void SetIsInForceTrigger(bool on);
    void SetIsInMovingObjArea(bool on);
    bool IsMagnetized() const { return isMagnetized; }
    bool IsInForceTrigger() const { return isInForceTrigger; }
    bool IsInMovingArea() const { return isInMovingArea; }
    void ResetForMonkeys();
    bool hasBeenPositioned = false;  // by a bot that caught up

    // Shootout
    bool IsInShootoutHole() const;
    bool HasCompletedShootout() const { return hasCompletedShootout; }
    void OnShootoutCompleted();
    void CompleteShootout(bool forTimeOut);
    void SyncPlayerShootoutEnd(const Vector3& position, double flagDistance);

    Event<bool> InPlay;             // a match began or ended for it: the watchdog of stuck balls and the ball powers listen
    Event<const Vector3&> Spawned;  // where it looks; after a respawn too
    Event<> Shot, Stopped;
    Event<float, const Vector3&> ShotForEditor;  // power and direction, before anything happens
    Event<> BeginHoleReached;                    // it fell into the cup
    Event<> EndHoleReached;                      // the next hole counts
    Event<int> ScoreChanged, RankChanged;
    Event<std::uint32_t> OnShootoutShotEvent, OnShootoutCompletedEvent;
    Event<ShotTrajectoryType> TrajectoryChanged;  // the ground asks for another guideline

    void OnWake() override;
    void OnStart() override;
    void OnFrame() override;

private:
    // What happens to the ball is spread over these; they know each other.
    friend class BallRespawn;
    friend class BallLooks;

    bool IsHeldByGround() const { return isMagnetized || isInForceTrigger || isInMovingArea; }
    bool HasShootoutShotLeft() const;
    void ForgetMatch();
    void WakeBall();
    void PutPlayerOnGroundFromSpawnPointPosition(const Vector3& position);

    // The shot
    struct Aim {
        float power = 0;
        bool strays = false;  // farther than the club alone would
    };
    Aim AdjustPower(float power) const;
    Vector3 CalculateShotSlope(const Vector3& direction) const;
    Vector3 ComputeDirectionBasedOnAccuracy(const Vector3& direction, bool straysFarther) const;
    Vector3 Stray(const Vector3& direction, bool farther) const;
    Vector3 HelpTowardsCup(const Vector3& direction) const;
    void playShotSound(float power) const;
    void TellShot(const Vector3& velocity);

    void GripSlowBall();
    void StopMovingAction(bool send);
    Routine StopAfterStep(bool send);

    // The cup
    void playHoleReachSounds(SceneObject* flag) const;
    void ShowScore() const;
    Routine RiseAfterHole(float seconds);
    void OnStageManager_CurrentHoleAssigned(bool success);
    void UpdateRanking();
    void ComputeDistanceOnCurrentGraph();

    std::uint32_t id = 0;
    PlayerTypes playerType = PlayerTypes::Player;
    Ref<RigidBody> ballRigidbody;
    Ref<BallCollision> ballCollision;
    Ref<BallPhysics> ballPhysics;
    Ref<BallLooks> looks;
    Ref<BallRespawn> respawn;
    Ref<ClubStatHandler> clubStats;
    Ref<PlayerHoleMagnet> holeMagnet;
    float ballRadius = 0, matchTimeFromStartHole = 0, distanceFromGoal = 0;
    int shotsCount = 0, totalShotsCount = 0, currentRank = 6, lastShootTakenHoleId = -1, shootsFromNetworkForBot = 0;
    bool lastHoleCompleted = false, hasCompletedShootout = false, isMagnetized = false, isInForceTrigger = false, isInMovingArea = false;
    Vector3 lastSavedPos, lastLookDirection{0, 0, 1};
    TerrainType shotFromTerrainType{};
    float secondsSinceShot = 1e9f;  // counted in physics steps, so that every frame rate sees the same
    float secondsOfCreeping = 0;
    float updateRankTimer = 0;
    RoutineHandle afterHole;
    Ref<IBotAgent> botAgent;
};
VALUE_NAMES(GolfPlayer::ShootoutStatus, normal, shootout_in_progress, shootout_done)
