#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

#include "core/scene/Manager.h"
#include "engine/device/ProductStore.h"
#include "menu/doors/Purchases.h"
#include "net/Question.h"
#include "ui/RoomsAbove.h"

struct ProductData;

/// Sells what is in the sheet. With real money, the platform's store is paid and keeps the purchase; the server gives the goods for its
/// receipt, once; only then the store may forget it. Whatever breaks off in between goes on at the next session start.
class Store final : public Manager<Store>, public IPurchases, public IStoreAvailability {
public:
    void Buy(const std::string& product, Ended ended) override;
    std::optional<Offer> Find(const std::string& product) const override;
    bool HasPaid() const override { return hasPaid; }
    std::optional<bool> IsAvailable(const std::string& storeProductId) const override;

    /// With each session: the list of products may be another one, and so may the player.
    void StartSession(bool isPayingCustomer);

    /// Here now, while nobody waited for it any more: the player should see what it brought. As in IPurchases::Ended, whoever shows the
    /// goods moves them out.
    Event<const std::string&, Prizes&> Delivered;

    void OnWake() override;
    void OnFrame() override;

private:
    void BuyFromBalance(const ProductData& product, Ended ended);
    void Pay(const std::string& product, Ended ended);
    void OnPaymentEnded(const std::string& product, ProductStore::End end);
    /// Takes what this player has paid to the server.
    void Redeem();
    void Give(const std::string& product, const Question::Answer& answer);
    void Tell(const std::string& product, End end, Prizes goods = {});

    struct Buyer {
        Ended ended;
        End unlessAnswered = End::Failed;
        std::optional<Question> asked;  // none while the platform's store has the player
    };
    std::map<std::string, Buyer> buyers;  // who wait, by product
    bool hasPaid = false;
    std::set<std::string> redeemed;  // receipts that the server was asked for in this session
};
