#include "shop/Store.h"

#include <algorithm>
#include <utility>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/player/PlayerData.h"
#include "menu/UIHeader.h"
#include "protocol/Shop.h"
#include "rewards/Delivery.h"
#include "shop/SoftPurchasesManager.h"
#include "ui/screens/UIManager.h"

REGISTER(Store) {}

static bool CostsMoney(const ProductData& product) {
    return product.PurchaseType == "inapp_purchase";
}

void Store::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IPurchases>(this);
    ServeRoomsBelow<IStoreAvailability>(this);
}

void Store::StartSession(bool isPayingCustomer) {
    hasPaid = isPayingCustomer;
    ProductStore& store = Services::Get<ProductStore>();
    std::vector<ProductStore::Listing> listings;
    for (const ProductData& product : ConfigurationHandlers::Current().ProductsDataConfigs->GetProductsDictionary())
        if (CostsMoney(product)) listings.push_back({product.ID, product.PurchasePrice});
    store.Open(listings);
    store.PaidLater.Once(this, &Store::Redeem);
    OffersChanged.Raise();
    redeemed.clear();
    Redeem();
}

std::optional<IPurchases::Offer> Store::Find(const std::string& product) const {
    const std::optional<ProductStore::Product> found = Services::Get<ProductStore>().Find(product);
    if (!found || !found->available) return std::nullopt;
    return Offer{found->price, found->oldPrice, found->description};
}

std::optional<bool> Store::IsAvailable(const std::string& storeProductId) const {
    const std::optional<ProductStore::Product> found = Services::Get<ProductStore>().Find(storeProductId);
    return found ? std::optional(found->available) : std::nullopt;
}

void Store::Buy(const std::string& product, Ended ended) {
    if (!ended) ended = [](End, Prizes&) {};
    const ProductData* row = ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(product);
    row && !CostsMoney(*row) ? BuyFromBalance(*row, std::move(ended)) : Pay(product, std::move(ended));
}

void Store::BuyFromBalance(const ProductData& product, Ended ended) {
    const std::string id = product.ID;
    const CostData price{product.PurchasePrice, product.PurchaseCurrency, product.CurrencyType()};
    Tell(id, End::Cancelled);  // whoever ordered it before, and still waits
    buyers[id].ended = std::move(ended);
    if (!PlayerData::Instance()->CurrenciesData->CanAfford(price.CurrencyType, price.Cost)) {
        UIManager::Instance->Get<UIHeader>()->GoToShopSection(price.CurrencyType == CostData::HardCurrency ? "HardCurrency"
                                                                                                           : "SoftCurrency");
        Tell(id, End::Cancelled);
        return Settled.Raise(id, false);
    }
    buyers[id].asked = SoftPurchasesManager::Instance()->Buy({id, price}, [=, this](const Question::Answer& answer) {
        if (answer.Success(&golf::req::purchase_product_response_data)) return Give(id, answer);
        Tell(id, End::Failed);
        if (answer) Settled.Raise(id, false);
    });
}

void Store::Give(const std::string& product, const Question::Answer& answer) {
    Prizes goods = Delivery(*answer).Take((*answer).purchase_product_response_data->product_updates);
    if (buyers.contains(product))
        Tell(product, End::Bought, std::move(goods));
    else if (!goods.empty())
        Delivered.Raise(product, goods);
    Delivery::CreditAll(goods);
    Settled.Raise(product, true);
}

void Store::OnFrame() {
    const auto late = std::ranges::find_if(buyers, [](const auto& one) { return one.second.asked && !one.second.asked->IsAwaited(); });
    if (late != buyers.end()) Tell(std::string(late->first), late->second.unlessAnswered);
}

void Store::Tell(const std::string& product, End end, Prizes goods) {
    if (const auto buyer = buyers.extract(product)) buyer.mapped().ended(end, goods);
    Delivery::CreditAll(goods);
}

// Real money

void Store::Pay(const std::string& product, Ended ended) {
    Prizes none;
    if (std::ranges::any_of(buyers, [](const auto& one) { return one.second.unlessAnswered == End::Pending; }))
        return ended(End::Failed, none);
    buyers[product] = {std::move(ended), End::Pending, {}};
    Services::Get<ProductStore>().Buy(product, PlayerData::Instance()->Id(), [self = Ref<Store>(this), product](ProductStore::End end) {
        if (self) self->OnPaymentEnded(product, end);
    });
}

void Store::OnPaymentEnded(const std::string& product, ProductStore::End end) {
    if (end == ProductStore::End::Paid) {
        if (const auto buyer = buyers.find(product); buyer != buyers.end()) buyer->second.asked.emplace();
        return Redeem();
    }
    const bool isPending = end == ProductStore::End::Pending;
    Tell(product, isPending ? End::Pending : end == ProductStore::End::Cancelled ? End::Cancelled : End::Failed);
    if (!isPending) Settled.Raise(product, false);
}

void Store::Redeem() {
    const std::string player = PlayerData::Instance()->Id();
    for (const ProductStore::Purchase& paid : Services::Get<ProductStore>().Unfinished()) {
        if (paid.player != player || !redeemed.insert(paid.receipt).second) continue;
        golf::req request;
        request.type = golf::req::purchase_product_request;
        request.purchase_product_request_data =
            golf::purchase_product{.purchase_id = paid.productId, .quantity = 1, .multiplier_codes = {paid.receipt}};
        const Question asked =
            Question::Ask(std::move(request), golf::req::purchase_product_response, this, [=, this](const Question::Answer& answer) {
                if (!answer.Success(&golf::req::purchase_product_response_data)) return;  // the money is taken: it is asked for again
                hasPaid = true;
                Services::Get<ProductStore>().Finish(paid.receipt);
                Give(paid.productId, answer);
            });
        if (const auto buyer = buyers.find(paid.productId); buyer != buyers.end()) buyer->second.asked = asked;
    }
}
