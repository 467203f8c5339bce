#include "gameplay/match/IngameRankManager.h"

#include <algorithm>
#include <compare>
#include <tuple>

#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "net/GameStatus.h"

namespace {

constexpr int scoreOfNobody = 100;  // whoever has no score yet comes after everybody who has one

/// What decides in a classic match, the first difference first; the local player comes last of those who are equal.
auto InClassic(const GolfPlayer& player) {
    const int score = player.TotalScore == 0 ? scoreOfNobody : player.TotalScore;
    return std::tuple(!player.LastHoleCompleted(), score, player.HoleInTime, player.IsPlayer());
}

auto InRush(const GolfPlayer& player) {
    return std::tuple(-player.HoleCounter, player.DistanceFromGoal(), player.HoleInTime);
}

void SortBy(auto key, std::vector<Ref<GolfPlayer>>& players) {
    std::ranges::stable_sort(players, {}, [key](const Ref<GolfPlayer>& player) { return key(*player); });
}

}  // namespace

void IngameRankManager::SortForClassic(std::vector<Ref<GolfPlayer>>& players) {
    SortBy(InClassic, players);
    if (const Match* match = Match::Instance(); match && match->IsInMatchWithShootout()) match->ReorderRankForShootout(players);
}

void IngameRankManager::Initialize() {
    const Match& match = *Match::Instance();
    OrdererPlayers = match.GetPlayers();
    if (match.ThePlayer) OrdererPlayers.push_back(match.ThePlayer);
}

void IngameRankManager::RemovePlayer(const GolfPlayer& player) {
    std::erase(OrdererPlayers, &player);
}

void IngameRankManager::UpdateUsersRank() {
    std::erase(OrdererPlayers, nullptr);
    if (GameStatus::Is(GameStateTypes::PlayingRush))
        SortBy(InRush, OrdererPlayers);
    else
        SortForClassic(OrdererPlayers);
    for (size_t place = 0; place < OrdererPlayers.size(); place++) OrdererPlayers[place]->SetRank(static_cast<int>(place) + 1);
}
