#include "server/rewards/TimedBoxes.h"

#include <algorithm>
#include <cmath>

#include "server/SessionPart.h"
#include "server/rewards/Drops.h"
#include "server/rewards/Moments.h"

using golf::user_timed_bag;

namespace {
constexpr int FirstBox = 3100;  // opens within seconds, and shows how it is done
constexpr int Patience = 2;     // seconds that the client's clock may be ahead
constexpr const char* FasterUntil = "boxes faster until";

/// Coins in a box are worth what matches cost where it's won. There are three for each of some tiers; the others give those of the dearest
/// tier that costs no more than they do.
int TierOfBoxes(const Sheets& sheets, const Tier& tier) {
    int best = 1, fee = 0;
    for (const Sheets::Row& row : sheets.Rows("timedBagsList")) {
        const std::optional<Tier> other = Tier::Find(sheets, row.Number("tierId"));
        if (!other || other->fee > tier.fee || other->fee <= fee) continue;
        best = other->id;
        fee = other->fee;
    }
    return best;
}
}  // namespace

std::int64_t TimedBoxes::SecondsLeft(const user_timed_bag& box) const {
    return std::max<std::int64_t>(0, static_cast<std::int64_t>(box.expiration_time) - now);
}

std::vector<user_timed_bag> TimedBoxes::Slots() const {
    std::vector<user_timed_bag> slots = player.state.user_timed_bags;
    for (user_timed_bag& box : slots) {
        box.seconds_remaining = box.status == user_timed_bag::waiting ? static_cast<std::uint32_t>(SecondsLeft(box)) : 0;
        if (box.status == user_timed_bag::waiting && box.seconds_remaining == 0) box.status = user_timed_bag::ready;
    }
    return slots;
}

user_timed_bag* TimedBoxes::Find(int slot) {
    auto found = std::ranges::find(player.state.user_timed_bags, slot, &user_timed_bag::slot);
    return found == player.state.user_timed_bags.end() ? nullptr : &*found;
}

golf::Optional<golf::timed_bag_info> TimedBoxes::Award(const Tier& tier, int position, bool isFirstMatch, std::mt19937& random) {
    constexpr int paidPlaces = 3;
    if (!isFirstMatch && position > paidPlaces) return {};
    golf::timed_bag_info info;
    auto free = std::ranges::find(player.state.user_timed_bags, user_timed_bag::empty, &user_timed_bag::status);
    if (free == player.state.user_timed_bags.end()) {
        info.would_have_won_timed_bag = true;
        return info;
    }
    int box = FirstBox;
    if (!isFirstMatch) {
        const int chance = std::uniform_int_distribution(1, 100)(random);
        const std::string category = chance <= 75 ? "common" : chance <= 95 ? "premium" : "vip";
        const int tierId = TierOfBoxes(sheets, tier);
        for (const Sheets::Row& row : sheets.Rows("timedBagsList"))
            if (row.Number("tierId") == tierId && row.Text("category") == category) box = row.Number("id");
    }
    const Sheets::Row* row = sheets.Find("timedBagsList", "id", std::to_string(box));
    free->status = user_timed_bag::collected;
    free->id = static_cast<std::uint32_t>(box);
    free->category = row ? row->Text("category") : "common";
    free->tier_id = static_cast<std::uint32_t>(tier.id);
    free->expiration_time = 0;
    info.new_user_timed_bag = *free;
    return info;
}

golf::start_timed_bag_for_slot_response::result_enum TimedBoxes::StartTimer(int slot) {
    using Result = golf::start_timed_bag_for_slot_response;
    user_timed_bag* box = Find(slot);
    if (!box || box->status != user_timed_bag::collected) return Result::timed_bag_not_collected;
    for (const user_timed_bag& other : player.state.user_timed_bags)
        if (other.status == user_timed_bag::waiting && SecondsLeft(other) > 0) return Result::timed_bag_being_opened;
    const Sheets::Row* row = sheets.Find("timedBagsList", "id", std::to_string(box->id));
    box->status = user_timed_bag::waiting;
    box->expiration_time = static_cast<std::uint32_t>(now + static_cast<std::int64_t>(Pace() * (row ? row->Number("time") : 0)));
    return Result::success;
}

golf::open_timed_bag_for_product_response::result_enum TimedBoxes::Buy(int slot) {
    using Result = golf::open_timed_bag_for_product_response;
    user_timed_bag* box = Find(slot);
    if (!box || box->status == user_timed_bag::empty) return Result::timed_bag_not_collected;
    const Sheets::Row* row = sheets.Find("timedBagsList", "id", std::to_string(box->id));
    const int seconds = row ? row->Number("timePerPrice") : 0;
    if (seconds <= 0) return Result::timed_bag_not_ready;
    int price = 0;
    if (box->status == user_timed_bag::waiting) {
        const auto left = static_cast<double>(std::max<std::int64_t>(0, SecondsLeft(*box) - Patience));  // never dearer than what was shown
        price = static_cast<int>(std::ceil(left * row->Number("pricePerTime") / seconds));
    } else if (box->status == user_timed_bag::collected) {
        price = static_cast<int>(std::ceil(Pace() * (row->Number("time") * row->Number("pricePerTime") / seconds)));
    }
    if (static_cast<std::int64_t>(player.state.user_bucks) < price) return Result::insufficient_funds;
    player.state.user_bucks -= static_cast<std::uint64_t>(price);
    box->status = user_timed_bag::ready;
    box->expiration_time = static_cast<std::uint32_t>(now);
    return Result::success;
}

bool TimedBoxes::Hasten(int slot, int seconds) {
    user_timed_bag* box = Find(slot);
    if (!box || box->status != user_timed_bag::waiting || SecondsLeft(*box) == 0) return false;
    box->expiration_time = static_cast<std::uint32_t>(now + std::max<std::int64_t>(0, SecondsLeft(*box) - seconds));
    return true;
}

std::vector<golf::item_won> TimedBoxes::Open(int slot, std::mt19937& random, int mostEntries) {
    user_timed_bag* box = Find(slot);
    const bool isReady =
        box && (box->status == user_timed_bag::ready || (box->status == user_timed_bag::waiting && SecondsLeft(*box) <= Patience));
    if (!isReady) return {};
    std::vector<golf::item_won> items = Drops::OfTimedBox(sheets, static_cast<int>(box->id), player, random, mostEntries);
    Drops::Give(player, items, sheets);
    *box = user_timed_bag{.slot = slot, .status = user_timed_bag::empty};
    return items;
}

// Faster boxes

std::uint32_t TimedBoxes::FasterFor() const {
    return static_cast<std::uint32_t>(std::max<std::int64_t>(0, Moments::Of(player, FasterUntil) - now));
}

double TimedBoxes::Pace() const {
    const std::string factor = sheets.First("generalList").Text("chestSpeedupFactor");
    return FasterFor() == 0 || factor.empty() ? 1 : std::atof(factor.c_str());
}

void TimedBoxes::MakeFaster(std::int64_t seconds) {
    const double before = Pace();
    Moments::Set(player, FasterUntil, now + seconds);
    for (user_timed_bag& box : player.state.user_timed_bags)
        if (box.status == user_timed_bag::waiting)
            box.expiration_time =
                static_cast<std::uint32_t>(now + static_cast<std::int64_t>(static_cast<double>(SecondsLeft(box)) * Pace() / before));
}

IN_SESSION_STATE(timed_boxes) {
    const TimedBoxes boxes(player, server.sheets, server.WallClock());
    state.user_timed_bags = boxes.Slots();
    state.boost_chest_remaining = boxes.FasterFor();
}
