#include "server/rewards/Drops.h"

#include <algorithm>
#include <optional>
#include <set>
#include <string>
#include <utility>

#include "config/player/ProductIdsMapper.h"
#include "protocol/Settings.h"

namespace {

constexpr int CoinsForDuplicate = 50;  // times 1 to 4, by rarity
constexpr int LegendaryInVip = 5;      // one VIP box in so many
constexpr int PowerInTimedBox = 3;     // and one of the better boxes of matches brings powers for the ball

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

    bool IsCommonClub() const { return isClub && rarity == common; }
};

std::vector<Candidate> Candidates(const Sheets& sheets, const Player& player, Rarity best, int levelsAhead = 0) {
    std::vector<Candidate> all;
    for (const Sheets::Row& row : sheets.Rows("customizationList")) {
        const Rarity rarity = RarityOf(row);
        if (row.Text("foundInBags") != "YES" || rarity > best || !IsShown(row, player)) continue;
        const Sheets::Row* club = sheets.Find("club", "id", row.Text("id"));
        if (club && club->Number("level") > player.state.user_level + levelsAhead) continue;
        if (club && club->IsHidden()) continue;
        const int item = row.Number("id");
        all.push_back({.product = club ? club->Number("quantityId") : item, .item = item, .rarity = rarity, .isClub = club != nullptr});
    }
    return all;
}

class Stacks {
public:
    Stacks(const Sheets& sheets, const Player& player, std::mt19937& random) : sheets(sheets), player(player), random(random) {}

    /// Stacks of different things that make so many cards together.
    void Add(int stacks, int promised, Rarity best) {
        std::vector<Candidate> candidates = Candidates(sheets, player, best);
        std::ranges::shuffle(candidates, random);
        // The best kind that was promised comes surely, then a club that there may be many cards of; the others by chance.
        auto next = candidates.begin();
        const auto bring = [&](const auto& isWanted) {
            const auto found = std::find_if(next, candidates.end(), isWanted);
            if (found != candidates.end()) std::iter_swap(next++, found);
        };
        if (best > common) bring([&](const Candidate& candidate) { return candidate.rarity == best; });
        bring([&](const Candidate& candidate) { return candidate.IsCommonClub() && !taken.contains(candidate.product); });

        std::optional<size_t> many;
        int left = promised;
        for (const Candidate& candidate : candidates) {
            if (stacks == 0 || left <= 0) break;
            if (!taken.insert(candidate.product).second) continue;
            const int share = std::max(1, left / stacks);
            int quantity = 1;
            if (candidate.isClub && stacks == 1)
                quantity = left;
            else if (candidate.isClub)  // few of what is rare
                quantity = std::clamp(Between(share / 2, share + share / 2, random) / (1 + candidate.rarity), 1, left);
            if (candidate.IsCommonClub() && !many) many = items.size();
            items.push_back(Entry(candidate, quantity));
            left -= quantity;
            stacks--;
        }
        if (many) items[*many].quantity += std::exchange(left, 0);
        cards += promised - left;
    }

    int cards = 0;  // that all of them make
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

static Rarity BestOf(const Sheets::Row& timedBox) {
    return timedBox.Number("canGetVip") ? vip : timedBox.Number("canGetPremium") ? premium : common;
}

std::vector<golf::item_won> Drops::OfTimedBox(const Sheets& sheets, int box, const Player& player, std::mt19937& random, int most) {
    const Sheets::Row* row = sheets.Find("timedBagsList", "id", std::to_string(box));
    if (!row) return {};
    Stacks stacks(sheets, player, random);
    const int coins = row->Number("coinsPrizeDesc"), cash = row->Number("cashPrizeDesc");
    // Where there are few places coins and gems take turns, or nothing else than cards of clubs would ever come.
    const bool hasBoth = std::min(most, row->Number("itemsNumber", MostEntries)) >= MostEntries || row->Text("category") == "tutorial";
    const bool isCoins = hasBoth || Between(0, 1, random) == 1;
    if (coins > 0 && isCoins) stacks.items.push_back({.items_id = Player::Coins, .quantity = Between((coins + 1) / 2, coins, random)});
    if (cash > 0 && (hasBoth || !isCoins)) stacks.items.push_back({.items_id = Player::Cash, .quantity = Between(1, cash, random)});
    int room = std::max(1, std::min(most, row->Number("itemsNumber", MostEntries)) - static_cast<int>(stacks.items.size()));
    int cards = row->Number("cardsPrizeDesc");
    const auto& powers = sheets.Rows("perksList");
    if (BestOf(*row) > common && room > 2 && !powers.empty() && Between(1, PowerInTimedBox, random) == 1) {
        const auto which = static_cast<size_t>(Between(1, static_cast<int>(powers.size()), random)) - 1;
        stacks.items.push_back({.items_id = powers[which].Number("id"), .quantity = Between(1, 2, random)});
        cards -= stacks.items.back().quantity;
        room--;
    }
    stacks.Add(room, cards, BestOf(*row));
    return stacks.items;
}

std::vector<golf::item_won> Drops::OneMoreOf(const Sheets& sheets, int box, const Player& player, std::mt19937& random) {
    const Sheets::Row* row = sheets.Find("timedBagsList", "id", std::to_string(box));
    if (!row) return {};
    Stacks stacks(sheets, player, random);
    stacks.Add(1, std::max(1, row->Number("cardsPrizeDesc") / MostEntries), BestOf(*row));
    return stacks.items;
}

std::vector<golf::item_won> Drops::OfBox(const Sheets& sheets, int box, const Player& player, std::mt19937& random) {
    const Sheets::Row* row = sheets.Find("bagsList", "id", std::to_string(box));
    if (!row) return {};
    Stacks stacks(sheets, player, random);
    const int rarer = row->Number("premiumCards"), rarest = row->Number("vipCards");
    const int all = row->Number("itemsNumber");
    const std::string kind = row->Text("itemsType");
    const bool isLegendary = kind == "legendary" || (kind == "vip" && Between(1, LegendaryInVip, random) == 1);
    if (rarest > 0) stacks.Add(1, rarest, isLegendary ? legendary : vip);
    if (rarer > 0) stacks.Add(1, rarer, premium);
    const int left = MostEntries - static_cast<int>(stacks.items.size());
    stacks.Add(std::min(left, all), std::max(1, all - stacks.cards), common);
    return stacks.items;
}

std::vector<golf::item_won> Drops::OfAnyBox(const Sheets& sheets, int box, const Player& player, std::mt19937& random) {
    return ProductIdsMapper::ProductIsTimedBag(box) ? OfTimedBox(sheets, box, player, random) : OfBox(sheets, box, player, random);
}

std::vector<int> Drops::Findable(const Sheets& sheets, const Player& player, bool clubs, const std::string& rarity) {
    constexpr int levelsAhead = 3;
    std::vector<int> found;
    for (const Candidate& candidate : Candidates(sheets, player, vip, levelsAhead)) {
        const Sheets::Row& row = *sheets.Find("customizationList", "id", std::to_string(candidate.item));
        if (candidate.isClub != clubs || (!rarity.empty() && row.Text("rarity") != rarity)) continue;
        const int owned = player.Owned(candidate.item);
        const Sheets::Row* club = sheets.Find("club", "id", std::to_string(candidate.item));
        const int most = club ? static_cast<int>(club->Numbers("maxValuePerLevel").size()) : 1;
        if (owned < most) found.push_back(candidate.item);
    }
    return found;
}

golf::item_won Drops::Draw(const Sheets& sheets, const Player& player, std::mt19937& random, int product, int quantity) {
    const Sheets::Row* placeholder = sheets.Find("productsPlaceholders", "id", std::to_string(product));
    if (!placeholder) return {.items_id = product, .quantity = quantity};
    for (const std::string& rarity : {placeholder->Text("rarity"), std::string("common")}) {
        const std::vector<int> clubs = Findable(sheets, player, true, rarity);
        if (clubs.empty()) continue;
        const int club = clubs[static_cast<size_t>(Between(0, static_cast<int>(clubs.size()) - 1, random))];
        return {.items_id = sheets.Find("club", "id", std::to_string(club))->Number("quantityId"), .quantity = quantity};
    }
    return {.items_id = Player::Coins, .quantity = CoinsForDuplicate * quantity};  // nothing is left to improve
}

void Drops::GiveProduct(Player& player, int product, int quantity, const Sheets& sheets) {
    const Sheets::Row* club = sheets.Find("club", "quantityId", std::to_string(product));
    player.Give(product, quantity);
    if (club && player.Owned(club->Number("id")) == 0) player.Give(club->Number("id"), 1);
}

golf::user_info_update Drops::GiveBought(Player& player, int product, int quantity, const Sheets& sheets) {
    GiveProduct(player, product, quantity, sheets);
    golf::user_info_update news = player.News(product, quantity);
    if (IsBox(product)) news.final_amount = quantity;  // the game adds it to what it has of boxes
    return news;
}

bool Drops::IsBox(int product) {
    return ProductIdsMapper::ProductIsBag(product) || ProductIdsMapper::ProductIsTimedBag(product);
}

std::vector<golf::product_info> Drops::PlainBoxesOf(const Player& player) {
    std::vector<golf::product_info> boxes;
    for (int id : {3000, 3001, 3002, 3003}) boxes.push_back({.id = id, .quantity = player.Owned(id)});
    return boxes;
}

void Drops::Give(Player& player, const std::vector<golf::item_won>& items, const Sheets& sheets) {
    for (const golf::item_won& item : items) GiveProduct(player, item.items_id, item.quantity, sheets);
}
