#pragma once

#include <functional>
#include <optional>
#include <string>

#include "config/player/BoxItem.h"
#include "core/services/RoomAbove.h"
#include "engine/objects/Event.h"

/// The one door to everything that is sold, whatever it is paid with: any row of the sheet "purchasesList"; see core/services/RoomAbove.h.
class IPurchases {
public:
    enum class End { Bought, Pending, Cancelled, Failed };
    /// `goods` came with it, and the player has them already, but for coins and gems. Whoever shows them moves them out, and credits those;
    /// what is left is credited at once.
    using Ended = std::function<void(End end, Prizes& goods)>;

    struct Offer {
        std::string price, oldPrice, description;  // as the player reads them; the last two may be empty
    };

    virtual ~IPurchases() = default;
    /// Coins and gems: the price shows at once and comes back when it isn't sold; with too few of them the shop shows where to get some.
    /// Real money: one payment at a time. What is paid and doesn't get through is pending, and comes later by itself.
    virtual void Buy(const std::string& product, Ended ended) = 0;
    /// What a price tag does when it's tapped: the player waits behind a popup until it's known how it ended, and reads about it when it
    /// didn't work. Only when it did, `bought` gets the goods; without it they are shown in a list.
    virtual void Checkout(const std::string& product, std::function<void(Prizes& goods)> bought = {}) = 0;
    /// Of a product for real money. Nothing while the store doesn't know it or can't be reached: its button is dead then.
    virtual std::optional<Offer> Find(const std::string& product) const = 0;
    /// Real money, ever, on any device.
    virtual bool HasPaid() const = 0;

    Event<> OffersChanged;
    /// The player has this product now, or won't get it. Also when nobody waited for it any more.
    Event<const std::string&, bool> Settled;
};
