/*
 * Keeps the score of a simulated player's days and holds the rules by which he picks a tier. Each
 * look at the player compares his level, prizes and counters with those remembered from the look
 * before: what has grown becomes news, and the goals are worked out anew in matches, so that they
 * can be sorted against each other. Matches and missions are counted in between by the caller.
 * Ending a day writes its row and empties the news and the day's counts, so a look has to come
 * first for the goals and the purse to be current.
 */
#include "weeks/DayBook.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/data/Text.h"
#include "protocol/Missions.h"
#include "server/rewards/Collections.h"
#include "server/rewards/PiggyBanks.h"
#include "server/rewards/Season.h"

// Falls from firstStrokes towards laterStrokes. A newcomer starts at 1.8, and after 30 matches he
// is at 0.2 + 1.6 * 0.37, about 0.8.
double Habits::BesidePar(int matchesPlayed) const {
    return laterStrokes + (firstStrokes - laterStrokes) * std::exp(-matchesPlayed / ease);
}

std::optional<Tier> TierToPlay(const Sheets& sheets, const Player& player) {
    std::optional<Tier> chosen;
    const int coins = player.Owned(Player::Coins), level = player.state.user_level;
    for (const Tier& tier : Tier::All(sheets)) {
        if (tier.isRush || tier.levelNeeded > level || tier.CountHoles(sheets, level) == 0) continue;
        // A ticket in hand ends the search at once, whatever has been chosen so far and whatever
        // the fee.
        if (tier.freeTicket > 0 && player.Owned(tier.freeTicket) > 0) return tier;
        // The first tier he can pay is the fallback, so the tiers should come cheapest first;
        // later ones must be dearer and cost at most a quarter of his coins. With 1000 coins and
        // fees of 100, 200 and 500 it is 200, as 4 * 500 is too much.
        if (tier.fee <= coins && (!chosen || (tier.fee > chosen->fee && tier.fee * 4 <= coins))) chosen = tier;
    }
    return chosen;
}

int DearestFee(const Sheets& sheets, const Player& player) {
    int fee = 0;
    for (const Tier& tier : Tier::All(sheets))
        if (tier.levelNeeded <= player.state.user_level) fee = std::max(fee, tier.fee);
    return fee;
}

static std::string NameOf(const Sheets& sheets, const Tier& tier) {
    for (const char* sheet : {"playerMatchesList", "newPlayerMatchesList"})
        if (const Sheets::Row* row = sheets.Find(sheet, "id", std::to_string(tier.id))) return row->Text("name");
    return {};
}

// News

void DayBook::Tell(const std::string& what) {
    news += news.empty() ? what : ", " + what;
}

void DayBook::AddMatch(bool isPaid) {
    matches++;
    paid += isPaid;
}

int DayBook::Growth(const std::string& of, int now) {
    // An unknown key is stored with the present value, so the first call gives 0 and what he had
    // at the start is no news. Later 3 followed by 5 gives 2; a fall gives a negative number,
    // which the big chest relies on.
    int& last = seen.try_emplace(of, now).first->second;
    return now - std::exchange(last, now);
}

void DayBook::LookAt(ServerCore& server, const Player& player) {
    Player copy = player;  // some of it is worked out when somebody asks
    goals.clear();
    LookAtLevel(server.sheets, copy);
    LookAtSeason(server, copy);
    LookAtMissions(copy);
    if (const int value = static_cast<int>(Collections::MultiplierOf(copy, server.sheets)); Growth("collections", value) > 0)
        Tell("collection " + std::to_string(value) + " complete");
    // Growth isn't asked while the bank is closed, so the first look at an open one only sets the
    // mark. The id has to be a number, as std::stoi throws otherwise.
    if (PiggyBanks bank(server, copy); bank.IsOpen() && Growth("piggy bank", std::stoi(bank.Status().id)) > 0) Tell("piggy bank broken");
    coins = player.Owned(Player::Coins);
    gems = player.Owned(Player::Cash);
}

void DayBook::LookAtLevel(const Sheets& sheets, const Player& player) {
    const int level = player.state.user_level, gained = Growth("level", level);
    const std::vector<Tier> tiers = Tier::All(sheets);
    if (gained > 0) Tell("level " + std::to_string(level));
    // Several levels can be gained between two looks: from 3 to 5, the tiers that need 4 or 5 are
    // told.
    for (const Tier& tier : tiers)
        if (tier.levelNeeded > level - gained && tier.levelNeeded <= level && !tier.isRush && gained > 0) Tell(NameOf(sheets, tier));

    const Sheets::Row& general = sheets.First("generalList");
    const std::pair<const char*, int> features[] = {{"missions and the season", general.Number("missionsMinLevel")},
                                                    {"the piggy bank", general.Number("piggyBankMinLevel")},
                                                    {"collections", general.Number("collectionsMinLevel")}};
    for (const auto& [name, opensAt] : features)
        if (gained > 0 && level - gained < opensAt && level >= opensAt) Tell(name);
    // Finds the next feature only if the list above is in the order of the levels.
    const auto* locked = std::ranges::find_if(features, [&](const auto& feature) { return feature.second > level; });
    // Experience counts from the start of the present level. With 40 points at level 3, rows 3 and
    // 4 asking 100 and 140, and something opening at 5, 200 are missing, about 8.3 matches. If the
    // rows run out first, there is no such goal.
    double missing = -player.state.user_xp;
    for (int next = level; const Sheets::Row* row = sheets.Find("xpProgressionList", "id", std::to_string(next)); next++) {
        missing += row->Number("xpNeeded");
        constexpr double xpOfMatch = 24;
        const bool isFeature = locked != std::end(features) && locked->second == next + 1;
        const auto opened = std::ranges::find_if(tiers, [&](const Tier& tier) { return tier.levelNeeded == next + 1 && !tier.isRush; });
        if (!isFeature && opened == tiers.end()) continue;
        goals.push_back({isFeature ? locked->first : NameOf(sheets, *opened), missing / xpOfMatch});
        break;
    }
}

void DayBook::LookAtSeason(ServerCore& server, Player& player) {
    constexpr double day = 24 * 60 * 60, pointsOfMatch = 5.5;
    const golf::get_season_pass_response told = Season(server, player).Tell();
    if (told.status == golf::get_season_pass_response::coming_soon)
        goals.push_back({"new season", static_cast<double>(told.seconds_to_next) / day * habits.matches});
    if (told.status != golf::get_season_pass_response::success) return;

    const golf::season_state& state = told.seasons[0];
    if (std::exchange(season, state.id) != state.id) {
        Tell("a new season");
        prizesSeen = 0;
    }
    const Sheets::Row* row = server.sheets.Find("seasons", "id", state.id);
    bool hasNext = false;
    for (const Sheets::Row& rank : server.sheets.Rows("seasonRankAdvanced")) {
        if (rank.Text("seasonRankId") != row->Text("seasonRankId")) continue;
        const std::string name = std::to_string(rank.Number("rank") + 1);
        // Only prizes claimed since the last look, which relies on new ones being added at the
        // end. prizesSeen moves on after the loop, as every rank goes through the same prizes.
        for (size_t i = prizesSeen; i < state.claimed_prizes.size(); i++)
            if (static_cast<int>(state.claimed_prizes[i].rank) == rank.Number("rank") && rank.Text("freePrizeInteresting") == "YES")
                Tell("season prize " + name);
        const double missing = (rank.Number("points") - static_cast<double>(state.season_points)) / pointsOfMatch;
        // The first rank not yet reached sets hasNext and can become the goal. The loop goes on
        // after it, since prizes of later ranks may still be news.
        if (missing <= 0 || std::exchange(hasNext, true) || state.status != golf::season_state::active) continue;
        // Left out when the season ends too soon: with 2 days left and 3 matches a day, today
        // included, at most 9 matches remain.
        if (missing <= (static_cast<double>(state.seconds_left) / day + 1) * habits.matches)
            goals.push_back({"season reward " + name, missing});
    }
    prizesSeen = state.claimed_prizes.size();
}

void DayBook::LookAtMissions(const Player& player) {
    const auto held = player.Recall<golf::get_missions_response>("missions");
    const auto chest = std::ranges::find(held.missions, "big_chest", &golf::mission::slot_id);
    if (chest == held.missions.end()) return;
    if (Growth("chest", static_cast<int>(chest->current_progression)) < 0) Tell("big chest");
    constexpr double missionsADay = 2, pointsOfMission = 9;
    const double missing = chest->goal - std::min(chest->goal, chest->current_progression);
    // The chest fills by 18 points a day: 54 missing points are 3 days, or 24 matches at 8 a day.
    goals.push_back({"big chest", missing / (missionsADay * pointsOfMission) * habits.matches});
}

// The table

std::string DayBook::Head(const Habits& habits) {
    return Format(
        "\n{}, {} matches a day\n\n| day | new | next, in matches | coins | gems | missions | played |\n|---|---|---|---|---|---|---|",
        habits.name, habits.matches);
}

std::string DayBook::EndDay() {
    std::ranges::sort(goals, {}, &Goal::matches);
    std::string next;
    for (size_t i = 0; i < std::min<size_t>(2, goals.size()); i++)
        next += Format("{}{} in {}", i ? ", " : "", goals[i].name, std::max(1, static_cast<int>(std::ceil(goals[i].matches))));
    // After the sorting the front is the nearest goal, so this keeps the longest wait for whatever
    // came next.
    if (!goals.empty()) farthest = std::max(farthest, goals.front().matches / habits.matches);
    const int played = matches - std::exchange(matchesBefore, matches);
    return Format("| {} | {} | {} | {} | {} | {} | {} |", ++today, std::exchange(news, ""), next, coins, gems, std::exchange(missions, 0),
                  played);
}

std::string DayBook::Summary() const {
    return Format("The next goal was at most {:.1f} evenings away. {} of {} matches paid.", farthest, paid, matches);
}
