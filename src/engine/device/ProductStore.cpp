#include "engine/device/ProductStore.h"

#include <algorithm>
#include <cstdlib>
#include <random>

#include "engine/data/Json.h"
#include "engine/data/Text.h"
#include "engine/device/OutsideApps.h"
#include "engine/storage/Files.h"

namespace {

std::string File() {
    return Files::PlayerFolder() + "/practiceStore.json";
}

std::string PriceText(int cents) {
    return cents > 0 ? Format("€ {}.{:02}", cents / 100, cents % 100) : "";
}

/// Differs from those of all devices on which the player ever paid.
std::string NewReceipt() {
    std::random_device random;
    return Format("practice-{:08x}{:08x}", random(), random());
}

/// The stand-in that answers now: it may have been replaced while an answer was on its way.
ProductStoreStandIn* Current() {
    return dynamic_cast<ProductStoreStandIn*>(&Services::Get<ProductStore>());
}

}  // namespace

void ProductStoreStandIn::Open(const std::vector<Listing>& listings) {
    for (const Listing& listing : listings)
        if (std::ranges::find(products, listing.id, &Product::id) == products.end())
            products.push_back(
                {.id = listing.id, .price = PriceText(listing.cents), .oldPrice = PriceText(listing.oldCents), .title = listing.title});
}

std::optional<ProductStore::Product> ProductStoreStandIn::Find(const std::string& productId) const {
    auto product = std::ranges::find(products, productId, &Product::id);
    return reachable && product != products.end() ? std::optional(*product) : std::nullopt;
}

void ProductStoreStandIn::Buy(const std::string& productId, const std::string& player, Done done) {
    const std::optional<Product> product = Find(productId);
    const Answer choice = product && product->available ? answer : Answer::Fail;
    Services::Answer(
        [=] {
            ProductStoreStandIn* store = Current();
            if (!store) return;
            if (store->IsPending(productId, player)) return done(End::Pending);
            choice == Answer::Ask ? store->Ask(productId, player, done) : store->Settle(choice, productId, player, done);
        },
        delay);
}

void ProductStoreStandIn::Ask(const std::string& productId, const std::string& player, Done done) {
    const auto choose = [=](Answer choice) {
        if (ProductStoreStandIn* store = Current()) store->Settle(choice, productId, player, done);
    };
    const Product product = Find(productId).value_or(Product{.title = productId});
    NativeDialog::Show({"Practice store", product.title + "\n" + product.price, {"Cancel", "Pay and crash", "Pay later", "Refuse", "Buy"}},
                       [=](const std::string& button) {
                           if (button == "Pay and crash") {
                               if (ProductStoreStandIn* store = Current()) store->Settle(Answer::Pay, productId, player, {});
                               std::_Exit(0);  // nothing is saved, no one says goodbye
                           }
                           choose(button == "Buy"         ? Answer::Pay
                                  : button == "Pay later" ? Answer::Wait
                                  : button == "Refuse"    ? Answer::Fail
                                                          : Answer::Cancel);
                       });
}

void ProductStoreStandIn::Settle(Answer choice, const std::string& productId, const std::string& player, const Done& done) {
    const bool isPaid = choice == Answer::Pay, isPending = choice == Answer::Wait;
    if (isPaid || isPending) {
        std::vector<Kept>& kept = Purchases();
        kept.push_back({{NewReceipt(), productId, player}, isPaid});
        Save();
    }
    if (isPending)
        Services::Answer(
            [] {
                if (ProductStoreStandIn* store = Current()) store->PayPending();
            },
            secondsPending);
    if (done) done(isPaid ? End::Paid : isPending ? End::Pending : choice == Answer::Cancel ? End::Cancelled : End::Failed);
}

void ProductStoreStandIn::PayPending() {
    for (Kept& kept : Purchases()) kept.isPaid = true;
    Save();
    PaidLater.Raise();
}

bool ProductStoreStandIn::IsPending(const std::string& productId, const std::string& player) const {
    return std::ranges::any_of(Purchases(), [&](const Kept& kept) {
        return !kept.isPaid && kept.purchase.productId == productId && kept.purchase.player == player;
    });
}

std::vector<ProductStore::Purchase> ProductStoreStandIn::Unfinished() const {
    std::vector<Purchase> unfinished;
    for (const Kept& kept : Purchases())
        if (kept.isPaid) unfinished.push_back(kept.purchase);
    return unfinished;
}

void ProductStoreStandIn::Finish(const std::string& receipt) {
    std::erase_if(Purchases(), [&](const Kept& kept) { return kept.isPaid && kept.purchase.receipt == receipt; });
    Save();
}

std::vector<ProductStoreStandIn::Kept>& ProductStoreStandIn::Purchases() const {
    if (purchases) return *purchases;
    purchases.emplace();
    const Json file = Json::Parse(Files::Read(File()).value_or("{}")).value_or(Json());
    for (const Json& entry : file["purchases"].Items())
        purchases->push_back(
            {{entry["receipt"].AsText(), entry["product"].AsText(), entry["player"].AsText()}});  // the pending ones are paid by now
    return *purchases;
}

void ProductStoreStandIn::Save() const {
    Json list = Json::List();
    for (const Kept& kept : Purchases())
        list.Add(
            Json::Object({{"receipt", kept.purchase.receipt}, {"product", kept.purchase.productId}, {"player", kept.purchase.player}}));
    Files::Write(File(), Json::Object({{"purchases", list}}).Write());
}
