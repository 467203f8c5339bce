#include "server/people/Boards.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <sstream>
#include <vector>

#include "engine/data/Text.h"
#include "server/Client.h"
#include "server/Profile.h"
#include "server/SessionPart.h"
#include "server/Tier.h"
#include "server/people/Cast.h"
#include "server/people/Friends.h"

using golf::leaderboard_award;
using golf::leaderboard_entry;
using golf::leaderboard_result;

namespace {

constexpr size_t MostOnABoard = 100, LeadersOfAResult = 50;
constexpr int MostWins = 30;  // of the best one among friends, in a whole competition

/// Each league has groups. These are the first prizes that the best one of each wins in a whole competition.
constexpr std::array MostOfGroup = {6, 18, 54, 162, 486};
constexpr int FirstGroup = 1;  // of whoever is new
constexpr int PeoplePerGroup = Cast::PeoplePerLeague / static_cast<int>(MostOfGroup.size());

using Score = golf::leaderboard_score_configuration;
const Score Scores = {Score::trophies, Score::winnings, Score::winnings, Score::winnings};

/// Trophies of the first places of a match.
constexpr std::array TrophiesOf = {3, 2, 1};

/// How a player did in the last competition with a match of his.
struct Standing {
    std::uint32_t competition = 0;
    int league = 0;
    double winnings = 0, trophies = 0;
    double before = 0;  // winnings of the last competition that he took part in

    /// Who plays on over the end of a competition has two, until his next session brings the prizes of the first.
    static constexpr const char *record = "competition", *unpaid = "competition unpaid";
    static Standing Of(const Player& player, const char* record = Standing::record) {
        const auto found = player.records.find(record);
        return found == player.records.end() ? Standing() : From(found->second);
    }
    static Standing From(const std::string& text) {
        Standing standing;
        std::istringstream(text) >> standing.competition >> standing.league >> standing.winnings >> standing.trophies >> standing.before;
        return standing;
    }
    void Keep(Player& player, const char* record = Standing::record) const {
        player.records[record] = Format("{} {} {} {} {}", competition, league, winnings, trophies, before);
    }
    Standing Next(std::uint32_t competition, int league) const {
        return {.competition = competition, .league = league, .before = winnings > 0 ? winnings : before};
    }
};

struct Contender {
    std::string id, country;
    int league = 0, group = 0;
    double winnings = 0, trophies = 0;

    std::uint64_t Of(Score::score_type score) const { return static_cast<std::uint64_t>(score == Score::trophies ? trophies : winnings); }
};

double SecondsLeft(const ServerCore& server) {
    const std::int64_t end = (std::int64_t{Boards::Competition(server)} + 1) * server.competitionSeconds;
    return static_cast<double>(end - server.WallClock());
}

/// The first prize where the newcomers of a league play.
double PrizeOfLeague(const ServerCore& server, int league) {
    const auto& leagues = server.sheets.Rows("leaguesList");
    const int level = league > 0 ? leagues[static_cast<size_t>(league) - 1].Number("leagueBracket") + 1 : 1;
    int prize = 0;
    std::mt19937 any;
    for (const Tier& tier : Tier::All(server.sheets))
        if (tier.levelNeeded <= level && !tier.prizes.empty() && !tier.DrawHoles(server.sheets, level, any).empty())
            prize = std::max(prize, tier.prizes.front());
    return prize;
}

/// The first one whose best wins more than the player did last time.
int GroupOf(const Standing& standing, double prizeOfLeague) {
    if (standing.before <= 0) return FirstGroup;
    const auto isAbove = [&](int most) { return most * prizeOfLeague > standing.before; };
    const auto found = std::ranges::find_if(MostOfGroup, isAbove);
    return static_cast<int>(std::min<std::ptrdiff_t>(found - MostOfGroup.begin(), std::ssize(MostOfGroup) - 1));
}

/// Everybody, and players first: they win ties with the cast. `part` of the competition is over.
std::vector<Contender> Field(const ServerCore& server, std::uint32_t competition, double part) {
    std::vector<Contender> field;
    std::vector<double> prizes;
    const int size = Cast::Size(server.sheets), leagues = size / Cast::PeoplePerLeague;
    for (int league = 0; league < leagues; league++) prizes.push_back(PrizeOfLeague(server, league));
    for (const char* record : {Standing::record, Standing::unpaid})
        for (const auto& [id, kept] : server.players.FindByRecord(record)) {
            const Client* here = server.Find(id);
            const Standing standing = here ? Standing::Of(here->player, record) : Standing::From(kept);
            const bool hasWon = standing.winnings > 0 || standing.trophies > 0;  // others stand on no board
            if (standing.competition != competition || !hasWon) continue;
            const std::optional<Player> player = here ? std::optional(here->player) : server.players.FindById(id);
            const int group = GroupOf(standing, prizes.at(static_cast<size_t>(standing.league)));
            if (player) field.push_back({id, player->state.country_code, standing.league, group, standing.winnings, standing.trophies});
        }
    for (int number = 0; number < size; number++) {
        const Cast::Person person = Cast::Get(server.sheets, number);
        // Other places each time; some win early, others late.
        const auto group = static_cast<size_t>(number) % MostOfGroup.size(), inGroup = static_cast<size_t>(number) / MostOfGroup.size();
        const int place = static_cast<int>((inGroup * 13 + competition * 31) % PeoplePerGroup) + 1;
        const double pace = 0.7 + 0.15 * (place % 5), ofTheBest = std::pow(place, -0.59) * std::pow(part, pace);
        field.push_back({person.Id(), person.country, person.league, static_cast<int>(group),
                         ofTheBest * MostOfGroup[group] * prizes[static_cast<size_t>(person.league)],
                         ofTheBest * MostWins * TrophiesOf.front()});
    }
    return field;
}

struct Board {
    std::vector<leaderboard_entry> top, own;
};

leaderboard_entry Describe(const ServerCore& server, const std::string& id) {
    // A whole profile of the cast takes its time, and there are hundreds of them on the boards.
    if (const std::optional<Cast::Person> person = Cast::Find(server.sheets, id))
        return {.user_id = id, .display_name = person->name, .level = person->level, .collections_multiplier = person->multiplier};
    const golf::user_data profile = Profile::Find(server, id).value_or(golf::user_data{});
    return {.user_id = id,
            .display_name = profile.display_name,
            .level = profile.level,
            .collections_multiplier = profile.collections_multiplier};
}

/// Who has won something, and may stand on this board.
Board Rank(const ServerCore& server, const std::vector<Contender>& field, const std::string& player, Score::score_type score,
           const std::function<bool(const Contender&)>& isOnIt) {
    std::vector<const Contender*> order;
    for (const Contender& one : field)
        if (one.Of(score) > 0 && isOnIt(one)) order.push_back(&one);
    std::ranges::stable_sort(order, std::greater(), [&](const Contender* one) { return one->Of(score); });
    // Of two neighbours with the same face one stays away, if the cast can spare him.
    for (size_t i = 1; i < order.size();) {
        const bool areAlike = Cast::FaceOf(order[i]->id) == Cast::FaceOf(order[i - 1]->id);
        const size_t spared = Cast::Find(server.sheets, order[i]->id) ? i : i - 1;
        if (areAlike && Cast::Find(server.sheets, order[spared]->id)) {
            order.erase(order.begin() + static_cast<std::ptrdiff_t>(spared));
            if (spared < i && i > 1) i--;
        } else {
            i++;
        }
    }
    Board board;
    for (size_t i = 0; i < order.size(); i++) {
        const Contender& one = *order[i];
        if (i >= MostOnABoard && one.id != player) continue;
        leaderboard_entry entry = Describe(server, one.id);
        entry.rank = static_cast<std::uint32_t>(i + 1);
        entry.winnings = one.Of(score);
        entry.country_code = one.country;
        entry.league = static_cast<std::uint32_t>(one.league);
        if (i < MostOnABoard) board.top.push_back(entry);
        if (one.id == player) board.own = {entry};
    }
    return board;
}

struct AllBoards {
    Board friends, country, world, league;

    AllBoards(const ServerCore& server, const Player& player, const Standing& own, double part) {
        const std::vector<Contender> field = Field(server, own.competition, part);
        const int group = GroupOf(own, PrizeOfLeague(server, own.league));
        const std::string& id = player.Id();
        const std::vector<std::string> known = Friends::IdsOf(server, player);
        friends = Rank(server, field, id, Scores.friends_leaderboard_score_type,
                       [&](const Contender& one) { return one.id == id || std::ranges::count(known, one.id) > 0; });
        country = Rank(server, field, id, Scores.country_leaderboard_score_type,
                       [&](const Contender& one) { return one.country == player.state.country_code; });
        world = Rank(server, field, id, Scores.world_leaderboard_score_type, [](const Contender&) { return true; });
        league = Rank(server, field, id, Scores.league_leaderboard_score_type,
                      [&](const Contender& one) { return one.league == own.league && one.group == group; });
    }
};

/// Which prizes are paid: lower ones where competitions are short.
const char* PrizeSheet(const ServerCore& server) {
    constexpr std::int64_t day = 24 * 60 * 60;
    return server.competitionSeconds < day ? "lowerLeaderboardsPrizesBonus" : "leaderboardsPrizesBonus";
}

/// The awards of a board, and what the player's rank brings into his hands.
leaderboard_result Close(const ServerCore& server, Player& player, leaderboard_result::result_type type, const std::string& name,
                         Board board) {
    leaderboard_result result{.type = type, .rank = board.own.empty() ? 0 : board.own.front().rank};
    if (board.top.size() > LeadersOfAResult) board.top.resize(LeadersOfAResult);
    result.top_players = std::move(board.top);
    const Sheets::Row* prizes = server.sheets.Find(PrizeSheet(server), "name", name);
    if (!prizes) return result;
    int lastOfStepBefore = 0;
    for (const std::string step : {"first", "second", "third", "fourth"}) {
        const std::string kind = prizes->Text(step + "_prize_type");
        const int amount = prizes->Number(step + "_prize_value"), bracket = prizes->Number(step + "_bracket");
        const int product = kind == "coins" ? Player::Coins : kind == "cash" ? Player::Cash : prizes->Number(step + "_prize_type");
        const auto award = kind == "coins"  ? leaderboard_award::coins
                           : kind == "cash" ? leaderboard_award::cash
                                            : leaderboard_award::product;
        result.award.push_back(
            {.type = award, .amount = static_cast<std::uint32_t>(amount), .product_id = award == leaderboard_award::product ? product : 0});
        const int rank = static_cast<int>(result.rank);
        if (rank > lastOfStepBefore && rank <= bracket) player.Give(product, amount);
        lastOfStepBefore = bracket;
    }
    return result;
}

/// A competition of the player's is over: he gets his prizes now, and hears of them with the session's state.
void Finish(const ServerCore& server, Player& player, const Standing& standing) {
    AllBoards boards(server, player, standing, 1);
    if (Friends::IdsOf(server, player).empty()) boards.friends = {};  // nobody wins against himself
    const Sheets::Row& league = server.sheets.Rows("leaguesList")[static_cast<size_t>(standing.league)];
    if (!player.state.leaderboard_result_data) player.state.leaderboard_result_data.Make();
    golf::leaderboard_result_info_list& results = *player.state.leaderboard_result_data;  // may tell of an earlier one, too
    results.winnings = static_cast<std::uint64_t>(standing.winnings);
    results.leaderboards.push_back(Close(server, player, leaderboard_result::friends_t, "friends", std::move(boards.friends)));
    results.leaderboards.push_back(Close(server, player, leaderboard_result::country_t, "country", std::move(boards.country)));
    results.leaderboards.back().country = player.state.country_code;
    results.leaderboards.push_back(Close(server, player, leaderboard_result::world_t, "world", std::move(boards.world)));
    results.leaderboards.push_back(Close(server, player, leaderboard_result::league_t, league.Text("name"), std::move(boards.league)));
    results.leaderboards.back().league = static_cast<std::uint32_t>(standing.league);
    const size_t last = results.leaderboards.size() - 1;
    Profile::KeepBestRanks(player, results.leaderboards[last - 1].rank, results.leaderboards[last - 2].rank);
}

}  // namespace

std::uint32_t Boards::Competition(const ServerCore& server) {
    return static_cast<std::uint32_t>(server.WallClock() / server.competitionSeconds);
}

void Boards::Count(const ServerCore& server, Player& player, const Outcome& outcome) {
    Standing standing = Standing::Of(player);
    const std::uint32_t now = Competition(server);
    if (standing.competition != now) {
        if (standing.competition > 0) standing.Keep(player, Standing::unpaid);
        standing = standing.Next(now, 0);
    }
    standing.league = Cast::LeagueOf(server.sheets, player.state.user_level);
    const double multiplier = 1 + Profile::Of(player, server.sheets).collections_multiplier;
    standing.winnings += outcome.winnings * multiplier;
    if (outcome.position >= 1 && outcome.position <= std::ssize(TrophiesOf))
        standing.trophies += TrophiesOf[static_cast<size_t>(outcome.position) - 1] * multiplier;
    standing.Keep(player);
}

golf::leaderboard Boards::Of(const ServerCore& server, const Player& player) {
    const int league = Cast::LeagueOf(server.sheets, player.state.user_level);
    const double part = 1 - SecondsLeft(server) / static_cast<double>(server.competitionSeconds);
    Standing own = Standing::Of(player);
    if (own.competition != Competition(server)) own = own.Next(Competition(server), league);
    own.league = league;
    AllBoards boards(server, player, own, part);
    return {.top_friends_leaderboard = std::move(boards.friends.top),
            .user_friends_leaderboard = std::move(boards.friends.own),
            .top_country_leaderboard = std::move(boards.country.top),
            .user_country_leaderboard = std::move(boards.country.own),
            .top_world_leaderboard = std::move(boards.world.top),
            .user_world_leaderboard = std::move(boards.world.own),
            .top_league_leaderboard = std::move(boards.league.top),
            .user_league_leaderboard = std::move(boards.league.own),
            .country = player.state.country_code,
            .league = static_cast<std::uint32_t>(league),
            .score_configuration = Scores};
}

BEFORE_SESSION(competition) {
    if (const Standing last = Standing::Of(player, Standing::unpaid); last.competition > 0) {
        Finish(server, player, last);
        Standing{}.Keep(player, Standing::unpaid);
    }
    const Standing standing = Standing::Of(player);
    if (standing.competition == Boards::Competition(server)) return;
    if (standing.competition > 0) Finish(server, player, standing);
    standing.Next(Boards::Competition(server), Cast::LeagueOf(server.sheets, player.state.user_level)).Keep(player);
}

IN_SESSION_STATE(competition) {
    state.competition_id = Boards::Competition(server);
    state.seconds_to_competition_end = static_cast<std::uint32_t>(SecondsLeft(server));
    state.current_league = static_cast<std::uint32_t>(Cast::LeagueOf(server.sheets, player.state.user_level));
    state.curr_leaderboards_tag = PrizeSheet(server);
    state.lb_score_configuration = Scores;
}
