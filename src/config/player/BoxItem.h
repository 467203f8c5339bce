#pragma once

#include <memory>
#include <vector>

#include "config/player/Earning.h"

/// One thing that came out of a box, as reward screens show it. The cards that show it share the record.
struct BoxItem {
    enum BoxItemType { none, softCurr, hardCurr, customization, ballPower, clubQuantity, freeTicket, goldenShot, piggyBank, video };
    enum SpecialCardType { plain = 1, golden, piggy };

    int id = 0, quantity = 0;
    BoxItemType type = none;
    SpecialCardType specialCardType = plain;
    bool IsNew = false;        // the player had none of it
    bool IsDuplicate = false;  // owned already, and swapped for something else
    /// What was drawn first, when this item came in its place; and from there the item that came.
    std::shared_ptr<BoxItem> duplicateItem;
    const BoxItem* swapItem = nullptr;
    Earning earning;  // of coins and gems

    /// As it's shown before the server has given it: collecting it brings nothing.
    static std::shared_ptr<BoxItem> Announce(int id, int quantity);
    static std::shared_ptr<BoxItem> Make(int id, int quantity, int duplicateId = -1, SpecialCardType specialCardType = plain);
};

/// What a box, a prize or a purchase has brought. The cards that show it share the records.
using Prizes = std::vector<std::shared_ptr<BoxItem>>;
