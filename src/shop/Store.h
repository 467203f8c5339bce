#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

#include "core/scene/Manager.h"
#include "engine/device/ProductStore.h"
#include "menu/doors/Purchases.h"
#include "net/Question.h"
#include "shop/SoftPurchasesManager.h"
#include "ui/RoomsAbove.h"

namespace golf {
struct purchase_product_result;
struct req;
struct user_info_update;
}  // namespace golf

/// Sells what is in the sheet. With real money, the platform's store is paid and keeps the purchase; the server gives the goods for its
/// receipt, once; only then the store may forget it. Whatever breaks off in between goes on at the next session start.
class Store final : public Manager<Store>, public IPurchases, public IStoreAvailability {
public:
    void Buy(const std::string& product, Ended ended) override;
    void Checkout(const std::string& product, std::function<void(Prizes& goods)> bought) override;
    /// The same for deals, which aren't in the sheet. `contents` tells what was sold, when the answer doesn't.
    using Contents = std::function<std::vector<golf::user_info_update>(const golf::purchase_product_result& sold)>;
    void CheckoutDeal(const SoftPurchasesManager::Order& order, Contents contents, std::function<void(Prizes& goods)> bought);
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
    void BuyFromBalance(const SoftPurchasesManager::Order& order, Contents contents, Ended ended);
    void Pay(const std::string& product, Ended ended);
    void OnPaymentEnded(const std::string& product, ProductStore::End end);
    /// Takes what this player has paid to the server.
    void Redeem();
    void FinalizePurchase(const std::string& product, const golf::req& answer, const Contents& contents = {});
    void Tell(const std::string& product, End end, Prizes goods = {});
    using Bought = std::function<void(Prizes& goods)>;
    Ended WhenCheckedOut(Bought bought);
    Routine WaitFor(std::string product);
    void EndCheckout(End end, Prizes& goods, const Bought& bought);

    struct Buyer {
        Ended ended;
        End unlessAnswered = End::Failed;
        std::optional<Question> asked;  // none while the platform's store has the player
    };
    std::map<std::string, Buyer> buyers;  // who wait, by product
    bool hasPaid = false;
    std::set<std::string> redeemed;  // receipts that the server was asked for in this session
};
