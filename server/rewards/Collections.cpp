#include "server/rewards/Collections.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <map>

#include "protocol/Message.h"
#include "server/Client.h"
#include "server/ServerCore.h"
#include "server/rewards/Drops.h"

using golf::collection_state;

namespace {

constexpr const char *told = "collections told", *claimed = "collections claimed";
constexpr auto multiplierPerk = golf::collections_perks::leaderboards_multiplier;

/// 0 while something is missing; then more with each level of its weakest club that can still grow.
double ValueOf(int collection, const Player& player, const Sheets& sheets) {
    constexpr double complete = 1, eachLevel = 0.06;
    int weakest = INT_MAX, best = 1;
    for (const Sheets::Row& item : sheets.Rows("customizationList")) {
        if (item.Number("collectionId") != collection) continue;
        const int level = player.Owned(item.Number("id"));
        if (level < 1) return 0;
        const Sheets::Row* club = sheets.Find("club", "id", item.Text("id"));
        if (!club) continue;
        best = std::max(best, level);
        if (level < static_cast<int>(club->Numbers("maxValuePerLevel").size())) weakest = std::min(weakest, level);
    }
    return complete + eachLevel * (std::min(weakest, best) - 1);
}

double Sum(const collection_state& state) {
    double sum = 0;
    for (const golf::collections_set& collection : state.status)
        for (const golf::collections_perks& perk : collection.perks) sum += perk.multiplier;
    return std::round(sum * 100) / 100;
}

int LastClaimed(const Player& player) {
    const auto found = player.records.find(claimed);
    return found == player.records.end() ? 0 : std::stoi(found->second);
}

}  // namespace

bool Collections::AreOpen(const Player& player, const Sheets& sheets) {
    return player.state.user_level >= sheets.First("generalList").Number("collectionsMinLevel", 7);
}

double Collections::MultiplierOf(const Player& player, const Sheets& sheets) {
    return AreOpen(player, sheets) ? Sum(StateOf(player, sheets)) : 0;
}

collection_state Collections::StateOf(const Player& player, const Sheets& sheets) {
    collection_state state;
    std::map<int, double> values;
    for (const Sheets::Row& item : sheets.Rows("customizationList"))
        if (const int id = item.Number("collectionId"); id > 0 && !values.contains(id)) values[id] = ValueOf(id, player, sheets);
    for (const auto& [id, value] : values)
        state.status.push_back({.id = static_cast<std::uint32_t>(id), .perks = {{.id = multiplierPerk, .multiplier = value}}});
    const double reached = Sum(state);
    int last = 0;
    for (const Sheets::Row& tier : sheets.Rows("collectionsTiers")) {
        const int id = tier.Number("id");
        last = std::max(last, id);
        if (id > LastClaimed(player) && id <= reached) state.unclaimed_milestones_ids.push_back(static_cast<std::uint32_t>(id));
    }
    std::ranges::sort(state.unclaimed_milestones_ids);
    state.max_perks = {{.id = multiplierPerk, .multiplier = static_cast<double>(last)}};
    return state;
}

golf::claim_collections_response Collections::Claim(Player& player, int tier, const Sheets& sheets, std::mt19937& random) {
    using Answer = golf::claim_collections_response;
    Answer answer{.status = Answer::not_allowed, .milestone_id = static_cast<std::uint32_t>(tier)};
    if (tier <= LastClaimed(player)) answer.status = Answer::already_claimed;
    const auto unclaimed = StateOf(player, sheets).unclaimed_milestones_ids;
    const Sheets::Row* row = sheets.Find("collectionsTiers", "id", std::to_string(tier));
    if (!row || unclaimed.empty() || unclaimed.front() != answer.milestone_id) return answer;

    const int box = row->Number("prizeId");
    answer.status = Answer::success;
    answer.items_won = Drops::OfBox(sheets, box, player, random);
    answer.update_data.push_back({.type = golf::user_info_update::product, .delta_amount = 1, .product_id = box});
    Drops::Give(player, answer.items_won, sheets);
    player.records[claimed] = std::to_string(tier);
    answer.collection_state = StateOf(player, sheets);
    return answer;
}

void Collections::RememberTold(Player& player, const collection_state& state) {
    player.Remember(told, state);
}

void Collections::TellChanges(Client& client) {
    Player& player = client.player;
    if (!player.records.contains(told)) return;  // the game hasn't asked yet
    const collection_state before = player.Recall<collection_state>(told), now = StateOf(player, client.server.sheets);
    if (before.status == now.status) return;
    golf::req message = golf::Message(golf::req::collections_update_rank_response);
    golf::collections_update_rank_response& update = message.collections_update_rank_response_data.Make();
    update.status = golf::collections_update_rank_response::success;
    for (const golf::collections_set& collection : now.status)
        if (std::ranges::find(before.status, collection) == before.status.end()) update.updated_collections.push_back(collection.id);
    update.collections_state = now;
    RememberTold(player, now);
    client.Send(std::move(message));
}
