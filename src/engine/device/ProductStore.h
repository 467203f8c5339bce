#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/device/Services.h"
#include "engine/objects/Event.h"

/// The platform's shop, where products cost real money.
///
/// It remembers what is paid until the game finishes it: when the game ends before the player has the goods, the shop still tells of the
/// purchase at the next start.
class ProductStore : public OutsideService {
public:
    using StandIn = class ProductStoreStandIn;

    struct Product {
        std::string id;
        std::string price;     // as the player reads it: "€ 4.99"
        std::string oldPrice;  // before a discount, mostly empty
        std::string description;
        bool available = true;
        std::string title;
    };
    /// What the game sells. A real shop knows its own prices.
    struct Listing {
        std::string id;
        int cents = 0, oldCents = 0;
        std::string title;
    };
    enum class End { Paid, Pending, Cancelled, Failed };
    struct Purchase {
        std::string receipt;  // differs from all others
        std::string productId, player;
    };

    virtual void Open(const std::vector<Listing>& listings) = 0;
    /// Nothing when the shop doesn't know the product or can't be reached.
    virtual std::optional<Product> Find(const std::string& productId) const = 0;
    /// For one player of the game: others may play on the same device. What is paid, now or later, stands among the unfinished.
    /// What is pending can't be bought once more: the answer is Pending again.
    virtual void Buy(const std::string& productId, const std::string& player, std::function<void(End end)> done) = 0;
    /// Paid, the oldest first.
    virtual std::vector<Purchase> Unfinished() const = 0;
    /// The player has the goods.
    virtual void Finish(const std::string& receipt) = 0;

    /// What was pending is paid.
    Event<> PaidLater;
};

/// Keeps its purchases in a file of its own, as the phone would.
class ProductStoreStandIn final : public ProductStore {
public:
    using Interface = ProductStore;
    enum class Answer { Ask, Pay, Wait, Cancel, Fail };  // Ask: whoever plays chooses

    std::vector<Product> products;  // besides those that are listed
    bool reachable = true;
    Answer answer = Answer::Ask;
    float delay = 0;            // seconds until the answer
    float secondsPending = 20;  // then it is paid; at the next start in any case

    void Open(const std::vector<Listing>& listings) override;
    std::optional<Product> Find(const std::string& productId) const override;
    void Buy(const std::string& productId, const std::string& player, std::function<void(End)> done) override;
    std::vector<Purchase> Unfinished() const override;
    void Finish(const std::string& receipt) override;

private:
    struct Kept {
        Purchase purchase;
        bool isPaid = true;
    };
    using Done = std::function<void(End)>;

    void Ask(const std::string& productId, const std::string& player, Done done);
    void Settle(Answer choice, const std::string& productId, const std::string& player, const Done& done);
    void PayPending();
    bool IsPending(const std::string& productId, const std::string& player) const;
    std::vector<Kept>& Purchases() const;
    void Save() const;

    mutable std::optional<std::vector<Kept>> purchases;  // read at the first use
};
VALUE_NAMES(ProductStoreStandIn::Answer, Ask, Pay, Wait, Cancel, Fail)
