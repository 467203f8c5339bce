// When a bot shoots, and how.
#include <algorithm>
#include <limits>

#include "bots/MonkeyAgent.h"
#include "engine/math/Random.h"
#include "engine/time/Clocks.h"
#include "gameplay/match/Match.h"
#include "gameplay/state/GameConstants.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"

namespace {
float Between(float least, float most) {
    return Random::Shared().Fraction(least, most);
}
}  // namespace

void StateAction::OnStateEnter() {
    if (!owner->Record) return;
    ComputeTime();
    additionalObstaclesThreshold = 0;
}

void StateAction::OnStateUpdate() {
    if (MustExitUpdate()) return;
    time -= FrameTime::Delta();
    if (time > 0) return;

    MonkeyPath& path = owner->Record->Path;
    if (owner->shotIndex < path.OriginalShotsCount) return ShootRecorded(*path.GetShotByIndex(owner->shotIndex));
    if (ChecksToDiscardFromTesting()) return;
    if (owner->CurrentHole()->RepeatLastShotForMonkeys)
        owner->shotIndex = path.OriginalShotsCount - 1;
    else
        ShootAtCup();
}

/// The longer it waits the less it minds, so that it never waits for ever.
bool StateAction::AreObstaclesAsRecorded(const MonkeyShot& shot) {
    const MovingElementTriggerData& recorded = shot.MovingElementTriggerData;
    if (owner->movingElementTriggers.empty() || recorded.MovingObstacleDataArray.empty()) return true;
    additionalObstaclesThreshold += FrameTime::Delta() * owner->additionalObstaclesThresholdSpeed;
    auto trigger =
        std::ranges::find_if(owner->movingElementTriggers, [&](const auto& other) { return other && other->Id == recorded.TriggerId; });
    if (trigger == owner->movingElementTriggers.end()) return false;
    const float tolerance = (*trigger)->ObstaclesThreshold + additionalObstaclesThreshold;
    const MonkeyMovingObstacleData& wanted = recorded.MovingObstacleDataArray.front();
    const std::vector<MonkeyMovingObstacleData> now = (*trigger)->GetMovingCubeDataArray();
    return !now.empty() && std::ranges::all_of(now, [&](const MonkeyMovingObstacleData& phase) {
        if (phase.Id != wanted.Id) return true;
        return phase.AnimationCursor > wanted.AnimationCursor - tolerance && phase.AnimationCursor < wanted.AnimationCursor + tolerance &&
               phase.Direction == wanted.Direction;
    });
}

void StateAction::ShootRecorded(const MonkeyShot& shot) {
    if (!AreObstaclesAsRecorded(shot)) return;
    GolfPlayer& player = owner->GetGolfPlayer();
    owner->totalDistanceError += Vector3::Distance(player.BallRigidbody().Position(), shot.Position);
    if (owner->SnapPositionOnShoot) player.MoveInstantly(shot.Position, false, false);
    Shoot(shot.Force, shot.Direction);
}

void StateAction::ShootAtCup() {
    const Vector3 way = owner->GetPlanarDistanceFromHoleVector();
    const float wanted = GameConstants::OfMonkeys().EvaluatePowerByDistance(0, way.Length());
    const float force = std::clamp(wanted, owner->Brain->MinForce, owner->Brain->MaxForce);
    SaveSurvivalShot(force, way.Normalized());
    Shoot(force, way.Normalized());
}

void StateAction::Shoot(float force, const Vector3& direction) {
    MonkeyAgent& agent = *owner;
    agent.Wait();  // first: a ball that doesn't move comes to rest within the shot
    agent.shotIndex++;
    agent.GetGolfPlayer().OnShoot(force, direction);
}

// --- In a match ---

bool StateActionPlaying::MustExitUpdate() {
    const GolfPlayer& player = owner->GetGolfPlayer();
    const Hole* hole = owner->CurrentHole();
    if (!owner->Record || !hole || !player.BotCanShoot()) return true;
    if (hole->IsShootout() && owner->shotIndex > 0) return true;

    const GameStatus* game = GameStatus::Instance();
    const GolfNetworkManager* network = GolfNetworkManager::Instance();
    if (network && network->ConnectionState() != ConnectionEvaluatorState::Connected &&
        !(network->IsReconnectEnabled() && game && game->IsMatchWithAllBots))
        return true;
    if (isPlaying) return false;
    if (!game || game->CurrentGameState() == GameStateTypes::Menu) return true;
    isPlaying = true;
    gameMode = game->SelectedGameplayType;
    OnStateEnter();
    return false;
}

void StateActionPlaying::ComputeTime() {
    const MonkeyShot* next = owner->Record->Path.GetShotByIndex(owner->shotIndex);
    if (next && owner->shotIndex > 0 && !next->MovingElementTriggerData.MovingObstacleDataArray.empty()) {
        time = 0;  // the obstacle sets the pace
        return;
    }
    const float distance = owner->GetGolfPlayer().GetDistanceFromCurrentHole();
    switch (gameMode) {
        case GameplayTypes::rush: return ComputeTimeInRush(distance);
        case GameplayTypes::standard: return ComputeTimeInStandard(distance);
        default: time = std::numeric_limits<float>::infinity();
    }
}

void StateActionPlaying::ComputeTimeInRush(float distance) {
    constexpr float atCup = 1.1f, nearCup = 3.9f;
    const MonkeyConfig& config = owner->Brain->Config();
    if (owner->firstTimePlaying) {
        owner->firstTimePlaying = false;
        time = Between(config.MinReactionTimeForFirstShotInRush, config.MaxReactionTimeForFirstShotInRush);
        return;
    }
    time = Between(config.MinReactionTimeInRush, config.MaxReactionTimeInRush);
    if (owner->shotIndex == 0) time += config.WaitingTimeLoadScene;
    if (distance < atCup)
        time = std::min(time, Between(0.4f, 0.75f));
    else if (distance < nearCup)
        time = std::min(time, Between(0.5f, 0.9f));
}

void StateActionPlaying::ComputeTimeInStandard(float distance) {
    constexpr float atCup = 1.1f, nearCup = 3.5f, playerIsNear = 2.5f, farBehind = 15;
    constexpr float hurry = 0.6f, careInShootout = 1.1f;
    const MonkeyConfig& config = owner->Brain->Config();
    if (owner->shotIndex > 0) {
        time = Between(config.MinReactionTimeInClassic, config.MaxReactionTimeInClassic);
    } else {
        time = Between(config.MinReactionTimeForFirstShotInClassic, config.MaxReactionTimeForFirstShotInClassic);
        if (owner->CurrentHole()->IsShootout()) time *= careInShootout;
    }
    if (owner->shouldHurryUp) time *= hurry;

    const Match* match = Match::Instance();
    const bool isPlayerNear =
        match && match->AreAllBots() && match->ThePlayer && match->ThePlayer->GetDistanceFromCurrentHole() < playerIsNear;
    if (isPlayerNear && distance > farBehind) owner->shouldHurryUp = true;
    if (isPlayerNear || (match && match->SuddenDeath.IsActiveForMonkeys())) time *= config.ReactionTimeMultiplierSuddenDeath;
    if (distance < atCup)
        time = Between(0.5f, 0.8f);
    else if (distance < nearCup)
        time = Between(0.7f, 1.1f);
}
