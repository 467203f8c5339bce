#include "flow/match/MatchEnd.h"

#include <algorithm>

#include "analytics/GolfAnalytics.h"
#include "config/ConfigurationHandlers.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "core/gameevents/GolfGameEvents.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "flow/FlowSession.h"
#include "flow/game/GameManager.h"
#include "flow/match/StageDownloadHelper.h"
#include "gameplay/match/Match.h"
#include "gameplay/state/GameConstants.h"
#include "matchview/matchmaking/UIMatchmaking.h"
#include "menu/doors/Season.h"
#include "presentation/audio/GameAudioManager.h"
#include "promotions/PromotionsSession.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/match/MatchEarnings.h"
#include "tiers/TierStarterKitsManager.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/screens/UIFader.h"
#include "ui/screens/UIManager.h"

REGISTER(MatchEnd) {}

namespace {

constexpr int lastWinner = 3;  // places that count as won
constexpr int noBox = -1, noSlotForBox = -2;
constexpr float timeoutDelay = 1.5f;  // seconds, while its flyer shows
constexpr float endDelay = 1, jingleBeforeEnd = 2, fading = 0.3f;

GameStatus& Game() {
    return *GameStatus::Instance();
}
bool IsStandard() {
    return Game().SelectedGameplayType == GameplayTypes::standard;
}
/// The menus are up, and no match was left for them.
bool IsOver() {
    return (Game().CurrentGameState() == GameStateTypes::Menu || Game().CurrentGameState() == GameStateTypes::Login) &&
           !Game().IsStartedPlaying;
}

GolfPlayer::ShootoutStatus StatusOf(const golf::rank_data& row) {
    using enum GolfPlayer::ShootoutStatus;
    if (row.status == golf::rank_data::shootout_in_progress) return shootout_in_progress;
    return row.status == golf::rank_data::shootout_done ? shootout_done : normal;
}

}  // namespace

void MatchEnd::OnStart() {
    if (GolfNetworkManager* connection = GolfNetworkManager::Instance())
        connection->OnConnectionStateChange.Add(this, &MatchEnd::OnConnectionStateChange);
}

// What the server says

static void CountForStarterKit() {
    if (TierStarterKitsManager* kits = TierStarterKitsManager::Instance()) kits->OnMatchPlayed(Match::Instance()->CurrentSelectedTierId);
}

void MatchEnd::OnGameEnded(const golf::game_ended& ended) {
    using golf::game_ended;
    if (ended.type == game_ended::quit_requested) {
        CountForStarterKit();
        MatchResultsData notShown;
        for (const golf::user_info_update& update : ended.progression_updates)
            if (update.type == golf::user_info_update::product) TakeProgression(notShown, update);
    }
    if (ended.type == game_ended::opponent_disconnected || Game().IsInReward() || IsOver()) return;

    Game().IsStartedPlaying = false;
    const int box = PutBoxIntoSlot(ended.timed_bag_info.OrDefault());
    UIManager& screens = *UIManager::Instance;
    const bool isWaiting = screens.FindShown("UIMatchmaking") != nullptr, isLoading = screens.FindShown("UILoadingScreen") != nullptr;
    if (isWaiting || isLoading) {
        if (isWaiting && !Game().HasMatchBegun) screens.Get<UIMatchmaking>()->GiveEntryBack();
        Game().QuitGame(false, false);
        for (const char* screen : {"UIMatchmaking", "UILoadingScreen"}) screens.Hide(screen);
        if (ended.type != game_ended::timeout) return;
        UIFeedbackMessage::Say("feedback_error");  // the course didn't come in time
        return;
    }
    if (ended.type == game_ended::quit_requested) return;
    if (IsStandard() && ended.type == game_ended::result_mismatch) return;

    if (ended.type == game_ended::timeout) screens.Show("UIFlyerSuddenDeath");
    UpdateLastMatchResults({ended.rank, ended.progression_updates, ended.unlock_prizes, ended.unlocked_ids, box});
    if (ended.type == game_ended::timeout)
        ending = Start(GameEndDelayed(timeoutDelay));
    else if (IsStandard())
        EndGame();
}

void MatchEnd::OnUpdateUserStats(const golf::update_user_stats& stats) {
    const int box = PutBoxIntoSlot(stats.timed_bag_info.OrDefault());
    if (IsOver() || Game().IsInReward()) return;
    UpdateLastMatchResults({stats.rank, stats.progression_updates, stats.unlock_prizes, stats.unlocked_ids, box});
    EndGame();
    Match& match = *Match::Instance();
    if (match.IsInShootoutHole() && !match.ThePlayer->HasCompletedShootout()) match.ThePlayer->CompleteShootout(true);
    StageDownloadHelper::DownloadBundlesInBackground();
}

int MatchEnd::PutBoxIntoSlot(const golf::timed_bag_info& info) {
    if (!info.new_user_timed_bag) return info.would_have_won_timed_bag ? noSlotForBox : noBox;
    if (BoxesManager* boxes = BoxesManager::Instance()) boxes->AddTimedBoxInSlot(*info.new_user_timed_bag);
    return static_cast<int>(info.new_user_timed_bag->id);
}

// The results

void MatchEnd::UpdateLastMatchResults(const Outcome& outcome) {
    Match& match = *Match::Instance();
    MatchResultsData results;
    results.BoxEarned = outcome.box;
    results.WasAwayTooLong = match.WasAwayTooLong;
    results.GamePlayType = Game().SelectedGameplayType;
    results.TierCfg = ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(match.CurrentSelectedTierId);
    TakeRanks(results, outcome.ranks);
    const bool isPaid = results.PlayerRank >= 1 && !results.WasAwayTooLong;  // who was away is the last, however few are left
    if (results.TierCfg && isPaid && !Game().IsFriendMatch)
        results.Winnings = results.TierCfg->GetPrize(results.PlayerRank - 1);
    for (const golf::user_info_update& update : outcome.progression) TakeProgression(results, update);
    results.WonGame = isPaid && results.PlayerRank <= lastWinner;
    results.UnlockedTierIds = outcome.unlockedIds;
    results.UnlockPrizes = outcome.unlockPrizes;
    if (results.WonGame && results.TierCfg) PlayerData::Instance()->AddMatchWonForTier(*results.TierCfg);

    UserProducts& products = *PlayerData::Instance()->UserProducts;
    for (const golf::item_won& prize : outcome.unlockPrizes) {
        const int id = static_cast<int>(prize.items_id);
        if (!ProductIdsMapper::ProductIsTierFreeTicket(id)) continue;
        products.UpdateProduct(id, golf::user_info_update::product, products.GetFreeTicketsAmount(id) + prize.quantity, false);
    }
    match.LastMatchResults = std::move(results);
    MatchEarnings::TakeIn(*match.LastMatchResults);
    PromotionsSession::OnMatchEnded(match.LastMatchResults->PlayerRank);
    const GameConstantsSO& constants = GameConstants::OfPlayers();
    Start(PlayJingle(match.IsInShootoutHole() ? constants.GoToRewardPageShootout_WaitTime - jingleBeforeEnd : 0));
}

void MatchEnd::TakeRanks(MatchResultsData& results, const std::vector<golf::rank_data>& ranks) {
    const Match& match = *Match::Instance();
    std::vector<PlayerInRankData>& rows = results.Ranks;
    rows.clear();
    results.PlayerRank = 1;
    size_t local = ranks.size();
    for (const golf::rank_data& row : ranks) {
        GolfPlayer* player = match.GetPlayerById(row.match_id);
        if (!player) continue;
        if (player == match.ThePlayer.Get()) {
            local = rows.size();
            results.PlayerRank = row.position;
        }
        rows.push_back({.Player = player,
                        .PlayerID = player->ID(),
                        .PlayerLongUserId = player->LongUserId,
                        .PlayerNickName = player->PlayerDisplayName(),
                        .rank = row.position,
                        .score = row.points,
                        .time = row.time,
                        .shootoutStatus = StatusOf(row),
                        .shootoutPosition = row.shootout_placement,
                        .shootoutFlagDist = static_cast<float>(row.distance)});
    }

    // Among equals behind the places that a shootout decides, the player stands first. Places that pay stay as the server gave them.
    constexpr size_t firstBehindShootout = 4;
    const int lastPaid = results.TierCfg ? results.TierCfg->PrizesCount() : 0;
    const auto isLikeLocal = [&](const PlayerInRankData& row) {
        return row.score == rows[local].score && row.shootoutStatus == GolfPlayer::ShootoutStatus::normal;
    };
    if (!match.IsInMatchWithShootout() || local >= rows.size() || local < firstBehindShootout || !isLikeLocal(rows[local])) return;
    size_t best = local;
    while (best > 0 && isLikeLocal(rows[best - 1]) && rows[best - 1].rank > lastPaid) best--;
    if (best == local) return;
    std::swap(rows[best], rows[local]);
    results.PlayerRank = rows[local].rank;
}

void MatchEnd::TakeProgression(MatchResultsData& results, const golf::user_info_update& update) {
    using golf::user_info_update;
    switch (update.type) {
        case user_info_update::xp: results.XpEarned = update.delta_amount; break;
        case user_info_update::level:
            results.IsLevellingUp = true;
            results.NewLevel = update.final_amount;
            results.PrevLevel = update.final_amount - update.delta_amount;
            break;
        case user_info_update::product:
            if (ProductIdsMapper::ProductIsTierFreeTicket(update.product_id))
                PlayerData::Instance()->UserProducts->UpdateProduct(update.product_id, update.type, update.final_amount, false);
            if (ProductIdsMapper::ProductIsClubQuantity(update.product_id))  // the first club of a land that has opened
                PlayerData::Instance()->UserProducts->UpdateProduct(update.product_id, update.type, update.final_amount, true);
            break;
        case user_info_update::season_points:
            if (ISeason* season = RoomAbove<ISeason>(); season && season->TakePoints(update.delta_amount))
                results.SeasonPoint = update.delta_amount;
            break;
        default: break;  // the features that own them take them in
    }
}

void MatchEnd::UpdateRanks(const std::vector<golf::rank_data>& ranks) {
    Match* match = Match::Instance();
    if (!match || !match->LastMatchResults) return;
    TakeRanks(*match->LastMatchResults, ranks);
    match->ResultsChanged.Raise();
}

Routine MatchEnd::PlayJingle(float delay) {
    if (delay > 0) co_await Seconds(delay);
    const MatchResultsData& results = *Match::Instance()->LastMatchResults;
    if (GameAudioManager* sounds = GameAudioManager::Instance.Get())
        sounds->PlaySound(results.PlayerRank == 1 ? "jingle1" : results.WonGame ? "jingle2" : "jingle3");
}

// The way to the reward page

Routine MatchEnd::GameEndDelayed(float seconds) {
    co_await Seconds(seconds);
    EndGame();
}

void MatchEnd::EndGame() {
    Match& match = *Match::Instance();
    match.GameEnded = true;
    const GolfNetworkManager* connection = GolfNetworkManager::Instance();
    isEndPending = connection && connection->ConnectionState() != ConnectionEvaluatorState::Connected;
    if (isEndPending) return;

    CountForStarterKit();
    match.ThePlayer->OnGameEnded();
    ending = Start(GoToReward(match.IsInShootoutHole() ? GameConstants::OfPlayers().GoToRewardPageShootout_WaitTime : endDelay));
    if (IsStandard())
        for (const Ref<GolfPlayer>& other : std::vector(match.GetPlayers()))
            if (other) other->UpdateHoleCounter();
    if (match.LastMatchResults) TriggerMatchEndEvent(*match.LastMatchResults);
    GolfAnalytics::OnGameEnded();
}

void MatchEnd::OnConnectionStateChange(ConnectionEvaluatorState state) {
    if (state == ConnectionEvaluatorState::Connected && std::exchange(isEndPending, false) && Game().IsPlayingMatches()) EndGame();
}

void MatchEnd::Forget() {
    isEndPending = false;
    if (ending) UIManager::Instance->Fader->ClearFade();  // it may have darkened the screen
    ending.Stop();
    if (const Match* match = Match::Instance(); match && match->LastMatchResults) MatchEarnings::Credit(*match->LastMatchResults);
}

Routine MatchEnd::GoToReward(float delay) {
    co_await Seconds(delay);
    UIFader& fader = *UIManager::Instance->Fader;
    fader.FadeIn(fading);
    co_await Seconds(fading);
    Match::Instance()->ThePlayer->OnReachEndingHole();
    Game().ChangeState(GameStateTypes::Reward);
    fader.FadeOut(fading);
}

void MatchEnd::TriggerMatchEndEvent(const MatchResultsData& results) {
    const Match& match = *Match::Instance();
    const TierConfig* tier = results.TierCfg;
    ZOGameEvents::GameEventTriggerData data{{"tierId", tier ? tier->ID : 0},
                                            {"tierEnv", tier ? tier->Environment : 0},
                                            {"env", match.EnvironmentId},
                                            {"rankPos", results.PlayerRank},
                                            {"winnings", results.Winnings},
                                            {"withShootout", match.IsInShootoutHole() ? 1 : 0},
                                            {"isFriendChallenge", Game().IsFriendMatch ? 1 : 0}};

    struct Worn {
        const char* name;
        int type, idOfNone;
    };
    PlayerCustomizationDataManager* outfit = PlayerCustomizationDataManager::Instance();
    const CharacterCustomizationHandler* ball = outfit ? outfit->GetCustomizationHandlerForSlot(CustomizationSlotId::BallItems) : nullptr;
    for (const auto& [name, type, idOfNone] : {Worn{"skin", 1, 0}, Worn{"holeFx", 6, 1500}, Worn{"trailFx", 5, 1000}}) {
        const auto items = ball ? ball->GetEquippedItemsOfType(type) : std::vector<const CustomizationItemData*>();
        data.AddData(std::string(name) + "Id", items.empty() ? idOfNone : items.front()->ID());
        data.AddData(std::string(name) + "Rarity", items.empty() ? 0 : static_cast<int>(items.front()->Config->Rarity));
    }
    ClubsManager* clubs = ClubsManager::Instance();
    const Club* club = clubs ? clubs->GetEquippedClubForTerrainType(match.CurrentSelectedTerrainType) : nullptr;
    data.AddData("clubId", club ? club->ID() : 0);
    data.AddData("clubRarity", club ? static_cast<int>(club->Config->Rarity) : 0);
    ZOGameEvents::GameEventsSystem::TriggerGameEvent<match_end_evt>(std::move(data));
}
