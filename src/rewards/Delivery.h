#pragma once

#include <vector>

#include "config/player/BoxItem.h"

namespace golf {
struct item_won;
struct req;
struct user_info_update;
}  // namespace golf

/// The one door through which what the server gives reaches whoever owns such things here: items, cards of clubs, ball powers, boxes,
/// tickets, golden shots, badges. It knows by itself whether the session's state has counted them already.
///
///     const Prizes won = Delivery(message).Take(message.bag_response_data.OrDefault().items_won);
///
/// Coins and gems wait in their Earning: whoever shows them credits them, or CreditAll does.
class Delivery {
public:
    /// Of what this message gives.
    explicit Delivery(const golf::req& message);
    /// Of a gift in the session's state. The player has it, but for coins and gems, which are held back until he collects them.
    static Delivery OfSessionState() { return {true, false}; }

    Prizes Take(const std::vector<golf::item_won>& won) const;
    /// Changes after a purchase or a claim. Prices and progress are passed over: what was paid is settled by whoever paid; see EarlyChange.
    Prizes Take(const std::vector<golf::user_info_update>& changes) const;

    /// Nobody shows them.
    static void CreditAll(const Prizes& prizes);

private:
    Delivery(bool areThingsCounted, bool isMoneyCounted) : areThingsCounted(areThingsCounted), isMoneyCounted(isMoneyCounted) {}
    /// `amount` is what the player has of it from now on; for boxes, and what was won, so many come on top.
    void Add(Prizes& prizes, std::shared_ptr<BoxItem> item, int amount) const;

    bool areThingsCounted, isMoneyCounted;
};
