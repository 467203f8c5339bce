#include "server/rewards/Drops.h"

#include <algorithm>
#include <set>
#include <string>

#include "protocol/Settings.h"

namespace {

constexpr int MostEntries = 4;
constexpr int CoinsForDuplicate = 50;  // times 1 to 4, by rarity

enum Rarity { common, premium, vip, legendary };

Rarity RarityOf(const Sheets::Row& row) {
    const std::string text = row.Text("rarity");
    return text == "premium" ? premium : text == "vip" ? vip : text == "legendary" ? legendary : common;
}

int Between(int least, int most, std::mt19937& random) {
    return std::uniform_int_distribution(std::min(least, most), std::max(least, most))(random);
}

/// Whether the player's device can show it: it came with the game, or in a pack that is there. Packs have a number behind their last "_".
bool IsShown(const Sheets::Row& item, const Player& player) {
    const std::string pack = item.Text("package");
    if (pack.empty() || pack == "none") return true;
    const auto there = player.Recall<golf::bundles_status>("content packs").downloaded;
    return std::ranges::any_of(there, [&](int number) { return pack.ends_with("_" + std::to_string(number)); });
}

/// One thing that a stack can be of: cards of a club that the player's level allows, or an item for the ball.
struct Candidate {
    int product = 0, item = 0;
    Rarity rarity = common;
    bool isClub = false;
};

std::vector<Candidate> Candidates(const Sheets& sheets, const Player& player, Rarity best) {
    std::vector<Candidate> all;
    for (const Sheets::Row& row : sheets.Rows("customizationList")) {
        const Rarity rarity = RarityOf(row);
        if (row.Text("foundInBags") != "YES" || rarity > best || !IsShown(row, player)) continue;
        const Sheets::Row* club = sheets.Find("club", "id", row.Text("id"));
        if (club && club->Number("level") > player.state.user_level) continue;
        if (club && club->Number("minClientVersion") > 1) continue;
        const int item = row.Number("id");
        all.push_back({.product = club ? club->Number("quantityId") : item, .item = item, .rarity = rarity, .isClub = club != nullptr});
    }
    return all;
}

class Stacks {
public:
    Stacks(const Sheets& sheets, const Player& player, std::mt19937& random) : sheets(sheets), player(player), random(random) {}

    /// Stacks of different things that make so many cards together.
    void Add(int stacks, int cards, Rarity best) {
        std::vector<Candidate> candidates = Candidates(sheets, player, best);
        std::ranges::shuffle(candidates, random);
        // The best kind that was promised comes surely, the others by chance.
        std::ranges::stable_partition(candidates, [&](const Candidate& candidate) { return candidate.rarity == best && best > common; });
        if (best > common && candidates.size() > 1) std::ranges::shuffle(candidates.begin() + 1, candidates.end(), random);
        for (const Candidate& candidate : candidates) {
            if (stacks == 0 || cards <= 0) return;
            if (!taken.insert(candidate.product).second) continue;
            // Few of what is rare; the last stack takes the rest.
            const int share = std::max(1, cards / stacks);
            int quantity = !candidate.isClub ? 1 : stacks == 1 ? cards : Between(std::max(1, share / 2), share + share / 2, random);
            if (candidate.rarity > common) quantity = std::max(1, quantity / (1 + candidate.rarity));
            quantity = std::min(quantity, cards);
            items.push_back(Entry(candidate, quantity));
            cards -= quantity;
            stacks--;
        }
    }

    std::vector<golf::item_won> items;

private:
    golf::item_won Entry(const Candidate& candidate, int quantity) const {
        if (candidate.isClub || player.Owned(candidate.item) == 0) return {.items_id = candidate.product, .quantity = quantity};
        return {.items_id = Player::Coins, .quantity = CoinsForDuplicate * (1 + candidate.rarity), .duplicate_id = candidate.item};
    }

    const Sheets& sheets;
    const Player& player;
    std::mt19937& random;
    std::set<int> taken;
};

}  // namespace

std::vector<golf::item_won> Drops::OfTimedBox(const Sheets& sheets, int box, const Player& player, std::mt19937& random) {
    const Sheets::Row* row = sheets.Find("timedBagsList", "id", std::to_string(box));
    if (!row) return {};
    Stacks stacks(sheets, player, random);
    const int coins = row->Number("coinsPrizeDesc"), cash = row->Number("cashPrizeDesc");
    if (coins > 0) stacks.items.push_back({.items_id = Player::Coins, .quantity = Between((coins + 1) / 2, coins, random)});
    if (cash > 0) stacks.items.push_back({.items_id = Player::Cash, .quantity = Between(1, cash, random)});
    const int room = std::min(MostEntries, row->Number("itemsNumber", MostEntries)) - static_cast<int>(stacks.items.size());
    const Rarity best = row->Number("canGetVip") ? vip : row->Number("canGetPremium") ? premium : common;
    stacks.Add(std::max(room, 1), row->Number("cardsPrizeDesc"), best);
    return stacks.items;
}

std::vector<golf::item_won> Drops::OfBox(const Sheets& sheets, int box, const Player& player, std::mt19937& random) {
    const Sheets::Row* row = sheets.Find("bagsList", "id", std::to_string(box));
    if (!row) return {};
    Stacks stacks(sheets, player, random);
    const int rarer = row->Number("premiumCards"), rarest = row->Number("vipCards");
    const int all = row->Number("itemsNumber");
    if (rarest > 0) stacks.Add(1, rarest, row->Text("itemsType") == "legendary" ? legendary : vip);
    if (rarer > 0) stacks.Add(1, rarer, premium);
    const int left = MostEntries - static_cast<int>(stacks.items.size());
    stacks.Add(std::min(left, all), std::max(1, all - rarer - rarest), common);
    return stacks.items;
}

void Drops::GiveProduct(Player& player, int product, int quantity, const Sheets& sheets) {
    const Sheets::Row* club = sheets.Find("club", "quantityId", std::to_string(product));
    player.Give(product, quantity);
    if (club && player.Owned(club->Number("id")) == 0) player.Give(club->Number("id"), 1);
}

void Drops::Give(Player& player, const std::vector<golf::item_won>& items, const Sheets& sheets) {
    for (const golf::item_won& item : items) GiveProduct(player, item.items_id, item.quantity, sheets);
}
