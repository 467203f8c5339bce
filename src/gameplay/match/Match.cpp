#include "gameplay/match/Match.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/TerrainType.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "core/gameevents/GolfGameEvents.h"
#include "engine/objects/Layout.h"
#include "engine/time/Clocks.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/StageManager.h"
#include "net/GameStatus.h"
#include "presentation/effects/EffectsManager.h"
#include "protocol/Match.h"

REGISTER(Match) {
    FIELDS(ThePlayer, GolfPlayerTemplate);
}

namespace {

constexpr double rushRankingStep = 0.1;       // seconds
constexpr float farthestShootoutBall = 1000;  // and beyond: no result

const TierConfig* TierOf(int id) {
    return ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(id);
}

}  // namespace

void Match::OnStart() {
    if (!ThePlayer) return;
    ThePlayer->BeginHoleReached.Add(this, &Match::OnPlayerHoled);
    ThePlayer->OnShootoutCompletedEvent.Add(this, &Match::OnShootoutCompleted);
    if (StageManager* stage = StageManager::Instance()) {
        stage->OnFadeForLoadingNextHole.Once(this, &Match::OnHoleLeft);
        stage->Unloading.Once(this, &Match::DisableAllBotAi);
    }
}

/// Nobody has finished the next one.
void Match::OnHoleLeft() {
    ThePlayer->ResetLastHoleCompleted();
    for (const Ref<GolfPlayer>& player : otherPlayers)
        if (player) player->ResetLastHoleCompleted();
}

void Match::OnFrame() {
    if (!GameStatus::Is(GameStateTypes::PlayingRush) || FrameTime::Now() < nextRushRanking) return;
    nextRushRanking = FrameTime::Now() + rushRankingStep;
    RankManager.UpdateUsersRank();
}

// Participants

GolfPlayer* Match::GetPlayerById(std::uint32_t id) const {
    if (ThePlayer && ThePlayer->ID() == id) return ThePlayer.Get();
    const auto found = std::ranges::find_if(otherPlayers, [id](const Ref<GolfPlayer>& player) { return player && player->ID() == id; });
    return found == otherPlayers.end() ? nullptr : found->Get();
}

GolfPlayer& Match::AddPlayer(const golf::golf_player& player) {
    SceneObject* object = Layout::Create(GolfPlayerTemplate, &Object());
    Expect(object != nullptr, "the match has no template for participants");
    object->SetLocalPosition({});
    GolfPlayer* added = object->Get<GolfPlayer>();
    Expect(added != nullptr, "the template of participants has no GolfPlayer");
    object->name = player.display_name + "(" + std::to_string(player.id) + ")";
    added->InitializeOpponentData(player.id, player.display_name, player.user_id, static_cast<float>(player.collections_multiplier));
    added->Level = player.level;
    added->StartPositionID = player.start_position - 1;
    added->OnShootoutCompletedEvent.Add(this, &Match::OnShootoutCompleted);
    otherPlayers.push_back(added);
    return *added;
}

void Match::ClearPlayers() {
    for (const Ref<GolfPlayer>& player : std::exchange(otherPlayers, {}))
        if (player && player->IsOpponent()) player->Object().Destroy();
}

void Match::SetPlayerEnabled(bool enabled) {
    if (ThePlayer) ThePlayer->Object().SetActive(enabled);
}

bool Match::AreAllBots() const {
    return std::ranges::all_of(otherPlayers, [](const Ref<GolfPlayer>& player) { return player && player->IsBot(); });
}

void Match::DisableAllBotAi() {
    for (const Ref<GolfPlayer>& player : otherPlayers)
        if (player) player->DisableBotAI();
}

void Match::ClearPlayersAndEffects() {
    if (EffectsManager* effects = EffectsManager::Instance()) effects->ClearEffects();
    ClearPlayers();
}

void Match::DestroyPlayer(std::uint32_t id, bool hasLeft) {
    const auto found = std::ranges::find_if(otherPlayers, [id](const Ref<GolfPlayer>& player) { return player && player->ID() == id; });
    if (found == otherPlayers.end()) return;
    const Ref<GolfPlayer> player = *found;
    otherPlayers.erase(found);
    const PlayerLeftInfo info{player->ID(), player->PlayerDisplayName(), player->LongUserId};
    if (hasLeft) {
        PlayerThatHaveLeft.push_back(info);
        if (LastMatchResults) {
            const auto row = std::ranges::find(LastMatchResults->Ranks, id, &PlayerInRankData::PlayerID);
            if (row != LastMatchResults->Ranks.end()) LastMatchResults->Ranks.erase(row);
        }
    }
    RankManager.RemovePlayer(*player);
    player->Object().Destroy();
    RankManager.UpdateUsersRank();
    PlayerLeft.Raise(info);
    if (LastMatchResults) ResultsChanged.Raise();
}

// Holes

bool Match::IsInShootoutHole() const {
    const GameStatus* game = GameStatus::Instance();
    if (!game || !game->IsStartedPlaying || !IsInMatchWithShootout() || !ThePlayer) return false;
    const Hole* hole = ThePlayer->CurrentHole();
    return hole && hole->IsShootout();
}

void Match::GoToNextHole() {
    StageManager& stage = *StageManager::Instance();
    stage.StopLoadingNextHole();
    stage.LoadNextHole();
}

void Match::MovePlayersToStartPositionInCurrentHole() {
    ThePlayer->MoveToSpawnPoint();
    const GameStatus* game = GameStatus::Instance();
    if (!game || game->SelectedGameplayType == GameplayTypes::standard || ThePlayer->HoleCounter == 0)
        for (const Ref<GolfPlayer>& player : std::vector(otherPlayers))
            if (player) player->MoveToSpawnPoint();
    HoleOpened.Raise();
}

/// What missions count. A hole is reached first by whoever has nobody on a later one, nor in the same cup.
void Match::OnPlayerHoled() {
    if (!ThePlayer->IsPlayer() || GameStatus::Is(GameStateTypes::PlayingLuckyShot)) return;
    const Hole* hole = ThePlayer->CurrentHole();
    const auto isAhead = [this](const Ref<GolfPlayer>& other) {
        return other && (other->HoleCounter > ThePlayer->HoleCounter || (other->HoleCounter == ThePlayer->HoleCounter && other->IsInHole));
    };
    LastShotInHoleDist = Vector3::Distance(ThePlayer->LastShotPoint(), ThePlayer->BallRigidbody().Object().Position());

    const TierConfig* tier = TierOf(CurrentSelectedTierId);
    ZOGameEvents::GameEventTriggerData data;
    data.AddData("firstInHole", std::ranges::none_of(otherPlayers, isAhead) ? 1 : 0);
    data.AddData("shotDist", LastShotInHoleDist);
    data.AddData("par", hole ? hole->Par() : 0);
    data.AddData("shots", ThePlayer->ShotsCount());
    data.AddData("tierEnv", tier ? tier->Environment : 0);
    data.AddData("env", EnvironmentId);
    data.AddData("terrain", ThePlayer->ShotFromTerrain());
    data.AddData("bankShot", ThePlayer->BankShot ? 1 : 0);
    ZOGameEvents::GameEventsSystem::TriggerGameEvent<hole_evt>(std::move(data));
}

// Ranks

void Match::ReorderRankForShootout(std::vector<Ref<GolfPlayer>>& players) const {
    const auto local = std::ranges::find_if(players, [](const Ref<GolfPlayer>& player) { return player && player->IsPlayer(); });
    if (local == players.end()) return;
    const auto isTied = [local](const Ref<GolfPlayer>& other) {
        return other && other->LastHoleCompleted() == (*local)->LastHoleCompleted() && other->TotalScore == (*local)->TotalScore;
    };
    const auto tied = std::find_if(local + 1, players.end(), isTied);
    const TierConfig* tier = TierOf(CurrentSelectedTierId);
    if (tied != players.end() && tier && local - players.begin() < tier->PrizesCount()) std::iter_swap(local, tied);
}

void Match::OnShootoutRankUpdated(std::uint32_t id, double flagDistance) {
    if (!GameStatus::Is(GameStateTypes::PlayingStandard) || !ShootoutData || !ShootoutData->IsPlayerInShootout(id)) return;
    ShootoutData->UpdateRank(id, flagDistance);
    ShootoutChanged.Raise();
}

void Match::PlayerQuitShootout(std::uint32_t id) {
    if (!ShootoutData || !ShootoutData->IsPlayerInShootout(id)) return;
    ShootoutData->playerQuitted.push_back(id);
    if (GameStatus::Is(GameStateTypes::PlayingStandard)) ShootoutChanged.Raise();
}

/// Of a ball that rolls here; the others' distances come from the server.
void Match::OnShootoutCompleted(std::uint32_t id) {
    const GolfPlayer* player = GetPlayerById(id);
    if (player && player->IsPlayerOrBot()) OnShootoutRankUpdated(id, player->GetFlagDistance());
}

/// Balls of one shootout are equal when their distances read the same.
bool Match::ShootoutIsWithSameResult(const PlayerInRankData& row) const {
    constexpr auto isDone = [](const PlayerInRankData& other) { return other.shootoutStatus == GolfPlayer::ShootoutStatus::shootout_done; };
    if (!LastMatchResults || !isDone(row) || row.shootoutFlagDist >= farthestShootoutBall) return false;
    const std::string distance = GolfPlayer::GetFlagDistanceYardStr(row.shootoutFlagDist);

    // Several shootouts may stand below each other: a new one begins where the places start over.
    bool isHere = false, isShared = false;
    int lastPosition = 0;
    for (const PlayerInRankData& other : LastMatchResults->Ranks) {
        if (!other.Player || !isDone(other)) continue;
        if (other.shootoutPosition < lastPosition) {
            if (isHere) break;
            isShared = false;
        }
        lastPosition = other.shootoutPosition;
        if (other.PlayerID == row.PlayerID)
            isHere = true;
        else if (GolfPlayer::GetFlagDistanceYardStr(other.shootoutFlagDist) == distance)
            isShared = true;
    }
    return isHere && isShared;
}

bool Match::IsPlayerInShootoutInProgressState(const GolfPlayer& player) const {
    if (!LastMatchResults) return false;
    const auto row = std::ranges::find(LastMatchResults->Ranks, player.ID(), &PlayerInRankData::PlayerID);
    return row == LastMatchResults->Ranks.end() || row->shootoutStatus == GolfPlayer::ShootoutStatus::shootout_in_progress;
}
