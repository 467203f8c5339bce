#pragma once

#include <cstdint>
#include <random>
#include <vector>

#include "protocol/Boxes.h"
#include "server/Player.h"
#include "server/Sheets.h"
#include "server/Tier.h"
#include "server/rewards/Drops.h"

/// The boxes that matches bring: four slots, one opening at a time.
class TimedBoxes {
public:
    TimedBoxes(Player& player, const Sheets& sheets, std::int64_t now) : player(player), sheets(sheets), now(now) {}

    /// As they are at this moment, for a message.
    std::vector<golf::user_timed_bag> Slots() const;
    golf::user_timed_bag* Find(int slot);

    /// A won match may bring one, the first match always does.
    golf::Optional<golf::timed_bag_info> Award(const Tier& tier, int position, bool isFirstMatch, std::mt19937& random);

    golf::start_timed_bag_for_slot_response::result_enum StartTimer(int slot);
    /// For cash, at once.
    golf::open_timed_bag_for_product_response::result_enum Buy(int slot);
    /// Takes so many seconds off the time of a box that is opening. False when there is none.
    bool Hasten(int slot, int seconds);
    /// None when it isn't ready.
    std::vector<golf::item_won> Open(int slot, std::mt19937& random, int mostEntries = Drops::MostEntries);

    // Boxes that open in a part of their time
    void MakeFaster(std::int64_t seconds);
    /// Seconds; 0 while they take their usual time.
    std::uint32_t FasterFor() const;

private:
    double Pace() const;
    std::int64_t SecondsLeft(const golf::user_timed_bag& box) const;

    Player& player;
    const Sheets& sheets;
    const std::int64_t now;
};
