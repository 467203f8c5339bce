#include "seasons/leaderboards/LeaderboardsManager.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "core/platform/PluginsUtils.h"
#include "engine/data/Numbers.h"
#include "engine/storage/Settings.h"
#include "menu/UIPopupPriorityManager.h"
#include "protocol/Message.h"
#include "protocol/Request.h"
#include "seasons/leaderboards/UILeaderboardPrizePopup.h"
#include "ui/screens/UIManager.h"

REGISTER(LeaderboardsManager) {}

using golf::leaderboard_award;
using golf::leaderboard_entry;

void LeaderboardsManager::OnWake() {
    Manager::OnWake();
    UIPopupPriorityManager::GetOrCreate(true)->TurnOf(AutomaticPopup::LeaderboardPrize).Once(this, &LeaderboardsManager::ShowPrizes);
}

void LeaderboardsManager::ShowPrizes() {
    if (std::exchange(SomeAwardForMe, false)) UIManager::Instance->Show<UILeaderboardPrizePopup>();
}

// A session starts

void LeaderboardsManager::SessionStateReceived(const golf::session_state& state) {
    competitionId = state.competition_id;
    SomeAwardForMe = false;
    LeaguePromoIdx = -1;
    CompetitionAwardResultList.clear();
    awardedCoins = Earning();
    awardedGems = Earning();
    using Prizes = LeaderboardsConfigurationHandler;
    Prizes::CurrLeaderboardTag =
        state.curr_leaderboards_tag == "lowerLeaderboardsPrizesBonus" ? Prizes::LeaderboardTag::LOW : Prizes::LeaderboardTag::NONE;
    scores = state.lb_score_configuration;
    if (state.leaderboard_result_data) {
        TakeAwards(*state.leaderboard_result_data);
        SaveCompetitionResult(*state.leaderboard_result_data);
        NoticeLeague(static_cast<int>(state.current_league));
    }
    startedAt = PluginsUtils::GetNativeRealtimeSinceStartup();
    secondsAtStart = state.seconds_to_competition_end;
}

/// The configuration says which prize a place has; what it is, the server.
void LeaderboardsManager::TakeAwards(const golf::leaderboard_result_info_list& results) {
    std::uint64_t coins = 0, gems = 0;
    for (const golf::leaderboard_result& result : results.leaderboards) {
        const int step = Board::Of(result.type).StepOf(static_cast<int>(result.rank), static_cast<int>(result.league));
        if (step == 0 || step > std::ssize(result.award)) continue;
        const leaderboard_award& prize = result.award[static_cast<size_t>(step) - 1];
        if (prize.amount == 0) continue;
        if (prize.type == leaderboard_award::coins) coins += prize.amount;
        if (prize.type == leaderboard_award::cash) gems += prize.amount;
        CompetitionAwardResultList.push_back({result, prize});
    }
    SomeAwardForMe = !CompetitionAwardResultList.empty();

    CurrenciesData& balances = *PlayerData::Instance()->CurrenciesData;
    const auto heldBack = [](std::uint64_t sum, std::uint64_t balance) { return static_cast<int>(std::min(sum, balance)); };
    awardedCoins = Earning(ProductIdsMapper::SoftCurrency, heldBack(coins, balances.SoftCurrency));
    awardedGems = Earning(ProductIdsMapper::HardCurrency, heldBack(gems, balances.HardCurrency));
    balances.SpendSoftCurrency(awardedCoins->Amount(), false);
    balances.SpendHardCurrency(awardedGems->Amount(), false);
}

void LeaderboardsManager::NoticeLeague(int league) {
    const std::string key = PlayerData::Instance()->Id() + "_current_league";
    Settings& settings = Settings::Player();
    if (league == 0 || settings.GetInt(key) >= league) return;
    settings.SetInt(key, league);
    LeaguePromoIdx = league;
}

float LeaderboardsManager::TimeToNextCompetition() const {
    if (secondsAtStart <= 0) return -1;
    const double left = secondsAtStart - (PluginsUtils::GetNativeRealtimeSinceStartup() - startedAt);
    return left < 0 ? -1 : static_cast<float>(left);
}

// The standings

Question LeaderboardsManager::RequestStandings() {
    golf::req request = golf::Message(golf::req::get_leaderboard_request);
    request.user_info_request_data = PlayerData::Instance()->Id();
    return Question::Ask<golf::req::get_leaderboard_response>(std::move(request), this, [this](const auto& answer) {
        if (!answer.Told()) return;
        saved = Saved{PlayerData::Instance()->Id(), competitionId, *answer.Told()};
        scores = saved->standings.score_configuration;
        OnLeaderboardDataReceived.Raise(saved->standings);
    });
}

const golf::leaderboard* LeaderboardsManager::GetSavedLeaderboardData() const {
    const bool isOfNow = saved && saved->userId == PlayerData::Instance()->Id() && saved->competitionId == competitionId;
    return isOfNow ? &saved->standings : nullptr;
}

golf::leaderboard_score_configuration::score_type LeaderboardsManager::GetScoreTypeByLeaderboardCategory(
    LeaderboardCategories category) const {
    return scores ? (*scores).*Board::Of(category).score : golf::leaderboard_score_configuration::winnings;
}

// Last week, as the device keeps it. Another player on the same device finds nothing of it.

namespace {

constexpr const char *keptCompetition = "leaderboard_compid", *keptOwner = "leaderboard_owner", *keptLeague = "leaderboard_league",
                     *keptCountry = "leaderboard_country";
constexpr std::string_view betweenFields = "\x1f", afterEntry = "\x1e";               // nobody can type them
constexpr std::string_view formerlyBetweenFields = "|", formerlyAfterEntry = "|##|";  // older versions kept no bars of names

std::string KeyOf(golf::leaderboard_result::result_type type) {
    return "leaderboard_tp_" + std::string(Name(type));
}

/// Names are what others sent.
std::string WithoutMarks(std::string text) {
    std::erase_if(text, [](char one) { return one == betweenFields.front() || one == afterEntry.front(); });
    return text;
}

std::string Write(const leaderboard_entry& entry) {
    const std::array<std::string, 8> fields = {WithoutMarks(entry.country_code), WithoutMarks(entry.display_name),
                                               WithoutMarks(entry.facebook_id),  std::to_string(entry.league),
                                               std::to_string(entry.level),      std::to_string(entry.rank),
                                               WithoutMarks(entry.user_id),      std::to_string(entry.winnings)};
    std::string text;
    for (const std::string& field : fields) text.append(text.empty() && &field == &fields.front() ? "" : betweenFields).append(field);
    return text.append(afterEntry);
}

std::vector<std::string_view> Split(std::string_view text, std::string_view mark) {
    std::vector<std::string_view> parts;
    for (size_t end; (end = text.find(mark)) != std::string_view::npos; text.remove_prefix(end + mark.size()))
        parts.push_back(text.substr(0, end));
    parts.push_back(text);
    return parts;
}

template <typename T>
bool ReadNumber(std::string_view text, T& number) {
    return std::from_chars(text.data(), text.data() + text.size(), number).ec == std::errc();
}

std::optional<leaderboard_entry> Read(std::string_view text, std::string_view mark) {
    const std::vector<std::string_view> fields = Split(text, mark);
    leaderboard_entry entry;
    if (fields.size() != 8 || !ReadNumber(fields[3], entry.league) || !ReadNumber(fields[4], entry.level) ||
        !ReadNumber(fields[5], entry.rank) || !ReadNumber(fields[7], entry.winnings))
        return std::nullopt;
    entry.country_code = fields[0];
    entry.display_name = fields[1];
    entry.facebook_id = std::string(fields[2]);
    entry.user_id = fields[6];
    return entry;
}

}  // namespace

void LeaderboardsManager::SaveCompetitionResult(const golf::leaderboard_result_info_list& results) const {
    Settings& settings = Settings::Player();
    settings.SetInt(keptCompetition, static_cast<int>(competitionId) - 1);
    settings.SetText(keptOwner, PlayerData::Instance()->Id());
    for (const golf::leaderboard_result& result : results.leaderboards) {
        std::string players;
        for (const leaderboard_entry& entry : result.top_players) players += Write(entry);
        settings.SetText(KeyOf(result.type), players);
        if (result.type == golf::leaderboard_result::league_t) settings.SetText(keptLeague, std::to_string(result.league));
        if (result.type == golf::leaderboard_result::country_t) settings.SetText(keptCountry, result.country);
    }
}

std::optional<LeaderboardsManager::LastWeek> LeaderboardsManager::GetCompetitionResult(const Board& board) const {
    const Settings& settings = Settings::Player();
    const bool isOfLastWeek = settings.GetInt(keptCompetition, -1) == static_cast<int>(competitionId) - 1;
    if (!isOfLastWeek || settings.GetText(keptOwner) != PlayerData::Instance()->Id()) return std::nullopt;
    LastWeek week;
    const std::string players = settings.GetText(KeyOf(board.result));
    const bool isNew = players.find(afterEntry) != std::string::npos;
    for (std::string_view text : Split(players, isNew ? afterEntry : formerlyAfterEntry))
        if (std::optional<leaderboard_entry> entry = Read(text, isNew ? betweenFields : formerlyBetweenFields))
            week.topPlayers.push_back(std::move(*entry));
    if (board.category == LeaderboardCategories::League) week.place = settings.GetText(keptLeague);
    if (board.category == LeaderboardCategories::Country) week.place = settings.GetText(keptCountry);
    return week;
}
