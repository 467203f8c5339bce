#include "server/rewards/Season.h"

#include <algorithm>

#include "config/player/ProductIdsMapper.h"
#include "protocol/Message.h"
#include "protocol/Player.h"
#include "server/Client.h"
#include "server/ServerCore.h"
#include "server/rewards/Drops.h"
#include "server/rewards/Moments.h"
#include "server/rewards/TimedBoxes.h"

using golf::season_pass_prize;
using Update = golf::user_info_update;

namespace {

constexpr const char* calendarBegan = "seasons began";
constexpr const char* lastSeason = "season number";  // whose points and prizes are kept
constexpr const char* uncollected = "season before";

bool IsClaimed(const golf::season_state& state, const season_pass_prize& prize) {
    const auto isSame = [&](const season_pass_prize& other) { return other.type == prize.type && other.rank == prize.rank; };
    return std::ranges::any_of(state.claimed_prizes, isSame);
}

}  // namespace

Season::Season(ServerCore& server, Player& player) : server(server), player(player) {
    const std::vector<Sheets::Row>& seasons = server.sheets.Rows("seasons");
    if (seasons.empty()) return;
    season = &seasons.front();
    const std::int64_t began = Moments::Of(player, calendarBegan);
    if (began == 0) return;

    constexpr std::int64_t round = running + extended + pause;
    const std::int64_t total = std::max<std::int64_t>(0, server.WallClock() - began);
    elapsed = total % round;
    phase = PhaseNow();
    const std::int64_t number = total / round + (phase == Phase::ComingSoon ? 1 : 0);
    season = &seasons[static_cast<size_t>(number) % seasons.size()];
    ranks = RanksOf(season->Text("id"));

    const auto last = player.Recall<golf::season_state>("season");
    if (Moments::Of(player, lastSeason) == number + 1) state = last;
    if (state.id != season->Text("id")) {
        if (!last.id.empty()) player.Remember(uncollected, last);
        state = {.status = golf::season_state::active, .id = season->Text("id"), .first_season_pass = true};
        Moments::Set(player, lastSeason, number + 1);
        Keep();
    }
}

Season::Phase Season::PhaseNow() const {
    return elapsed < running ? Phase::Running : elapsed < running + extended ? Phase::Extended : Phase::ComingSoon;
}

std::int64_t Season::SecondsLeft() const {
    const std::int64_t end = phase == Phase::Running ? running : phase == Phase::Extended ? running + extended : running + extended + pause;
    return end - elapsed;
}

std::vector<const Sheets::Row*> Season::RanksOf(const std::string& seasonId) const {
    std::vector<const Sheets::Row*> found;
    const Sheets::Row* of = server.sheets.Find("seasons", "id", seasonId);
    for (const Sheets::Row& row : server.sheets.Rows("seasonRankAdvanced"))
        if (of && row.Text("seasonRankId") == of->Text("seasonRankId")) found.push_back(&row);
    return found;
}

// What the player hears

golf::season_state Season::State() const {
    golf::season_state told = state;
    told.status = phase == Phase::Running ? golf::season_state::active : golf::season_state::extended;
    told.seconds_left = static_cast<std::uint64_t>(SecondsLeft());
    return told;
}

golf::get_season_pass_response Season::Tell() {
    using Answer = golf::get_season_pass_response;
    if (!season || player.state.user_level < season->Number("userLevelToUnlockFeature")) return {.status = Answer::locked};
    if (phase == Phase::Locked) {
        Moments::Set(player, calendarBegan, server.WallClock());
        return Season(server, player).Tell();
    }
    UsePass();
    Answer answer{.status = Answer::success, .seasons = {State()}};
    if (phase == Phase::ComingSoon) {
        answer.status = Answer::coming_soon;
        answer.seconds_to_next = static_cast<std::uint32_t>(SecondsLeft());
    } else if (state.first_season_pass) {
        state.first_season_pass = false;
        Keep();
    }
    return answer;
}

// Points and ranks

int Season::Rank() const {
    const auto isOpen = [&](const Sheets::Row* row) { return state.season_points < static_cast<std::uint64_t>(row->Number("points")); };
    return static_cast<int>(std::ranges::find_if(ranks, isOpen) - ranks.begin());
}

golf::Optional<Update> Season::Count(int position) {
    constexpr int ofPlaces[] = {10, 8, 6, 4, 3, 2};
    if (phase != Phase::Running || position < 1 || position > static_cast<int>(std::size(ofPlaces)) || Rank() >= std::ssize(ranks))
        return {};
    const int points = ofPlaces[position - 1];
    AddPoints(static_cast<std::uint64_t>(points));
    return Update{.type = Update::season_points, .delta_amount = points, .final_amount = static_cast<std::int32_t>(state.season_points)};
}

void Season::AddPoints(std::uint64_t points) {
    state.season_points += points;
    Keep();
}

golf::skip_rank_response Season::SkipRank() {
    using Answer = golf::skip_rank_response;
    const int rank = Rank();
    if (!IsOpen() || rank >= std::ssize(ranks)) return {.status = Answer::failure};
    const Sheets::Row& row = *ranks[static_cast<size_t>(rank)];
    const int price = row.Number("skipCost");
    if (player.Owned(Player::Cash) < price) return {.status = Answer::failure};
    player.Give(Player::Cash, -price);
    AddPoints(static_cast<std::uint64_t>(row.Number("points")) - state.season_points);
    return {.status = Answer::success, .season_points = state.season_points};
}

// Prizes

golf::item_won Season::PrizeOf(const Sheets::Row& rank, bool isPremium) const {
    const golf::item_won prize{.items_id = rank.Number(isPremium ? "premiumPrize01" : "freePrize01"),
                               .quantity = rank.Number(isPremium ? "premiumAmount01" : "freeAmount01", 1)};
    if (!ProductIdsMapper::ProductIsForBall(prize.items_id) || player.Owned(prize.items_id) == 0) return prize;
    constexpr std::pair<const char*, int> gems[] = {{"legendary", 150}, {"vip", 100}, {"premium", 60}, {"common", 40}};
    const Sheets::Row* look = server.sheets.Find("customizationList", "id", std::to_string(prize.items_id));
    const std::string rarity = look ? look->Text("rarity") : "";
    const auto* worth = std::ranges::find(gems, rarity, &std::pair<const char*, int>::first);
    return {.items_id = Player::Cash, .quantity = worth == std::end(gems) ? std::rbegin(gems)->second : worth->second};
}

Update Season::Give(const golf::item_won& prize, std::vector<golf::item_won>& contents) {
    const int product = prize.items_id;
    if (Drops::IsBox(product)) {
        contents = Drops::OfAnyBox(server.sheets, product, player, server.random);
        Drops::Give(player, contents, server.sheets);
        const bool isTimed = ProductIdsMapper::ProductIsTimedBag(product);
        return {.type = isTimed ? Update::timed_chest : Update::chest, .delta_amount = 1, .final_amount = 1, .product_id = product};
    }
    Drops::GiveProduct(player, product, prize.quantity, server.sheets);
    Update news = player.News(product, prize.quantity);
    if (ProductIdsMapper::ProductIsBadge(product)) news.type = Update::badge;
    return news;
}

std::vector<golf::item_won> Season::BringUncollected() {
    const auto last = player.Recall<golf::season_state>(uncollected);
    player.records.erase(uncollected);
    std::vector<golf::item_won> brought;
    for (const Sheets::Row* rank : RanksOf(last.id))
        for (const auto track : {season_pass_prize::free, season_pass_prize::premium}) {
            const bool isPremium = track == season_pass_prize::premium;
            const season_pass_prize prize{.type = track, .rank = static_cast<std::uint32_t>(rank->Number("rank"))};
            const bool isEarned = last.season_points >= static_cast<std::uint64_t>(rank->Number("points"));
            if (!isEarned || (isPremium && !last.premium_user) || IsClaimed(last, prize)) continue;
            const golf::item_won won = PrizeOf(*rank, isPremium);
            if (won.items_id <= 0) continue;
            std::vector<golf::item_won> things = {won};
            if (Drops::IsBox(won.items_id)) things = Drops::OfAnyBox(server.sheets, won.items_id, player, server.random);
            Drops::Give(player, things, server.sheets);
            brought.insert(brought.end(), things.begin(), things.end());
        }
    return brought;
}

golf::claim_season_pass_prize_response Season::Claim(const season_pass_prize& prize) {
    using Answer = golf::claim_season_pass_prize_response;
    const bool isPremium = prize.type == season_pass_prize::premium;
    if (!IsOpen() || (isPremium && !state.premium_user)) return {.status = Answer::not_eligible};
    if (IsClaimed(state, prize)) return {.status = Answer::already_claimed};
    if (static_cast<std::int64_t>(prize.rank) >= Rank()) return {.status = Answer::not_enough_points};

    const golf::item_won won = PrizeOf(*ranks[prize.rank], isPremium);
    if (won.items_id <= 0) return {.status = Answer::failure};
    Answer answer{.status = Answer::success};
    answer.prizes.push_back(Give(won, answer.items_won));
    state.claimed_prizes.push_back({.type = prize.type, .rank = prize.rank, .position = 1});
    Keep();
    return answer;
}

bool Season::UsePass() {
    constexpr int pass = 60000;
    constexpr const char* usedPasses = "used season passes";
    const std::int64_t used = Moments::Of(player, usedPasses);
    if (!IsOpen() || state.premium_user || player.Owned(pass) <= used) return false;
    Moments::Set(player, usedPasses, used + 1);
    state.premium_user = true;
    Keep();
    TimedBoxes(player, server.sheets, server.WallClock()).MakeFaster(SecondsLeft());
    return true;
}

void Season::TellOfPass(Client& client) {
    Season season(client.server, client.player);
    if (!season.UsePass()) return;
    golf::req message = golf::Message(golf::req::season_state);
    message.season_pass_updated_event = season.State();
    client.Send(message);
    const TimedBoxes boxes(client.player, client.server.sheets, client.server.WallClock());
    client.Send(
        golf::Message<golf::req::timed_bag_updated>({.user_timed_bags = boxes.Slots(), .boost_chest_remaining = boxes.FasterFor()}));
}
