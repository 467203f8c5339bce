#include "server/rewards/Progress.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/data/Json.h"
#include "server/Profile.h"
#include "server/SessionPart.h"
#include "server/people/Boards.h"
#include "server/rewards/Season.h"
#include "server/rewards/TimedBoxes.h"

namespace {

constexpr const char* RunningMatch = "running match";  // a product and how many, until it counts

int At(const std::vector<int>& list, int position) {
    return position >= 1 && position <= static_cast<int>(list.size()) ? list[static_cast<size_t>(position) - 1] : 0;
}

/// Wins are counted in the first step that isn't full; the last one takes all the others.
void CountTierWin(Player& player, const Tier& tier) {
    std::optional<Json> wins = Json::Parse(player.state.matches_status);
    if (!wins || !wins->IsObject()) return;
    const std::string id = std::to_string(tier.id);
    std::vector<Json>& steps = wins->Set(id, (*wins)[id]).Items();
    if (steps.empty()) steps.assign(std::max<size_t>(1, tier.stepsToWin.size()), 0);
    size_t step = 0;
    while (step + 1 < steps.size() && step < tier.stepsToWin.size() && steps[step].AsInt() >= tier.stepsToWin[step]) step++;
    steps[step] = steps[step].AsInt() + 1;
    player.state.matches_status = wins->Write();
}

/// Gives the levels that were gained.
int AddExperience(Player& player, const Sheets& sheets, int experience) {
    golf::session_state& state = player.state;
    state.user_xp += experience;
    int gained = 0;
    while (const Sheets::Row* level = sheets.Find("xpProgressionList", "id", std::to_string(state.user_level))) {
        const int needed = level->Number("xpNeeded");
        if (needed <= 0 || state.user_xp < needed || !sheets.Find("xpProgressionList", "id", std::to_string(state.user_level + 1))) break;
        state.user_xp -= needed;
        state.user_level++;
        gained++;
        const int coins = level->Number("softCurrencyAward");
        if (coins > 0)
            player.Give(Player::Coins, coins);
        else
            player.Give(Player::Cash, level->Number("hardCurrencyAward"));
    }
    return gained;
}

}  // namespace

static bool HasTicket(const Player& player, const Tier& tier) {
    return tier.freeTicket > 0 && player.Owned(tier.freeTicket) > 0;
}

bool Progress::CanPay(const Player& player, const Tier& tier) {
    return HasTicket(player, tier) || static_cast<std::int64_t>(player.state.user_coins) >= tier.fee;
}

bool Progress::Charge(Player& player, const Tier& tier) {
    const bool hasTicket = HasTicket(player, tier);
    const golf::product_info price = hasTicket ? golf::product_info{.id = tier.freeTicket, .quantity = 1}
                                               : golf::product_info{.id = Player::Coins, .quantity = tier.fee};
    player.Give(price.id, -price.quantity);
    player.Remember(RunningMatch, price);
    return hasTicket;
}

void Progress::PlayFree(Player& player) {
    player.Remember(RunningMatch, golf::product_info{.id = Player::Coins});
}

void Progress::Count(Player& player, const Outcome& outcome) {
    Profile::CountMatch(player, outcome);
    PlayFree(player);
}

bool Progress::Leave(Player& player) {
    const auto price = player.Recall<golf::product_info>(RunningMatch);
    if (price.id == 0) return false;
    player.Give(price.id, price.quantity);
    player.Remember(RunningMatch, golf::product_info());
    return true;
}

golf::user_info_update Progress::TicketUsed(const Player& player, const Tier& tier) {
    return {.type = golf::user_info_update::product,
            .delta_amount = -1,
            .final_amount = player.Owned(tier.freeTicket),
            .product_id = tier.freeTicket};
}

std::vector<std::uint32_t> Progress::OpenTiers(Player& player, const std::vector<Tier>& tiers) {
    std::vector<std::uint32_t> opened;
    for (const Tier& tier : tiers)  // some are newer than the player
        if (const auto id = static_cast<std::uint32_t>(tier.id);
            std::ranges::count(player.state.tiers_status, id, &golf::tier_status::id) == 0)
            player.state.tiers_status.push_back({.id = id, .status = golf::tier_status::locked});
    for (golf::tier_status& status : player.state.tiers_status) {
        auto tier = std::ranges::find(tiers, static_cast<int>(status.id), &Tier::id);
        if (tier == tiers.end()) continue;
        const bool isOpen = tier->levelNeeded <= player.state.user_level;
        if (isOpen && status.status == golf::tier_status::locked) opened.push_back(status.id);
        if (status.status != golf::tier_status::completed) status.status = isOpen ? golf::tier_status::unlocked : golf::tier_status::locked;
    }
    return opened;
}

std::vector<int> Progress::GiveFirstClubs(Player& player, const std::vector<Tier>& tiers, const Sheets& sheets) {
    std::vector<int> cards;
    for (const Tier& tier : tiers) {
        if (tier.levelNeeded > player.state.user_level) continue;
        const auto isOfLand = [&](const Sheets::Row& club) { return club.Text("type") == tier.terrain; };
        const auto isOwned = [&](const Sheets::Row& club) { return isOfLand(club) && player.Owned(club.Number("id")) > 0; };
        const auto& clubs = sheets.Rows("club");
        const auto first = std::ranges::find_if(clubs, isOfLand);
        if (first == clubs.end() || std::ranges::any_of(clubs, isOwned)) continue;
        const int club = first->Number("id");
        cards.push_back(first->Number("quantityId"));
        player.Give(club, 1);
        if (player.Owned(cards.back()) < 1) player.Give(cards.back(), 1);
        player.state.equipped_items.Make().clubs.push_back(club);
    }
    return cards;
}

Progress::Won Progress::Pay(ServerCore& server, Player& player, const Tier& tier, Outcome outcome) {
    const bool isFirstMatch = player.state.user_level < 2 && player.state.user_xp < 1;  // that came to its end
    const int experience = At(tier.experience, outcome.position);
    outcome.winnings = At(tier.prizes, outcome.position);
    player.Give(Player::Coins, outcome.winnings);
    Count(player, outcome);
    Boards::Count(server, player, outcome);
    if (outcome.IsWon()) CountTierWin(player, tier);
    const int levels = AddExperience(player, server.sheets, experience);

    Won won;
    using Update = golf::user_info_update;
    won.updates.push_back({.type = Update::xp, .delta_amount = experience, .final_amount = player.state.user_xp});
    if (levels > 0) won.updates.push_back({.type = Update::level, .delta_amount = levels, .final_amount = player.state.user_level});
    if (auto points = Season(server, player).Count(outcome.position)) won.updates.push_back(std::move(*points));
    const std::vector<Tier> tiers = Tier::All(server.sheets);
    won.unlockedTiers = OpenTiers(player, tiers);
    for (int cards : GiveFirstClubs(player, tiers, server.sheets))
        won.updates.push_back({.type = Update::product, .delta_amount = 1, .final_amount = player.Owned(cards), .product_id = cards});
    for (std::uint32_t id : won.unlockedTiers)
        won.unlockPrizes.push_back({.items_id = Tier::Find(server.sheets, static_cast<int>(id))->freeTicket, .quantity = 1});
    std::erase_if(won.unlockPrizes, [](const golf::item_won& ticket) { return ticket.items_id == 0; });
    for (const golf::item_won& ticket : won.unlockPrizes) player.Give(ticket.items_id, ticket.quantity);
    won.box = TimedBoxes(player, server.sheets, server.WallClock()).Award(tier, outcome.position, isFirstMatch, server.random);
    return won;
}

Progress::Won Progress::CountAmongFriends(Player& player, const Tier& tier, const Outcome& outcome) {
    if (outcome.IsWon()) CountTierWin(player, tier);
    return {};
}

/// Fewer have come as far as the later lands, and everywhere there are most in the evening.
static int PeopleIn(const Tier& tier, std::int64_t now) {
    constexpr double newcomers = 900, levelsToHalve = 5, day = 24 * 60 * 60, evening = 20 * 60 * 60;
    const double hour = std::cos(2 * std::numbers::pi * (static_cast<double>(now) - evening) / day);
    return static_cast<int>(newcomers * levelsToHalve / (levelsToHalve + tier.levelNeeded) * (tier.isRush ? 0.6 : 1) * (0.7 + 0.3 * hour));
}

IN_SESSION_STATE(tiers) {
    state.tier_population.clear();
    state.new_holes_info_data.clear();
    for (const Tier& tier : Tier::All(server.sheets)) {
        state.tier_population.push_back({.id = tier.id, .population = PeopleIn(tier, server.WallClock())});
        if (tier.levelNeeded > player.state.user_level) continue;
        // The game remembers the number, and marks the tier when there is more to play than last time.
        state.new_holes_info_data.push_back({.tier_id = tier.id, .index = tier.CountHoles(server.sheets, player.state.user_level)});
    }
}
