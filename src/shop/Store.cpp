#include "shop/Store.h"

#include <algorithm>
#include <utility>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "core/text/Translation.h"
#include "customization/clubs/ClubsManager.h"
#include "engine/time/Clocks.h"
#include "menu/UIHeader.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Message.h"
#include "protocol/Shop.h"
#include "rewards/Delivery.h"
#include "rewards/prizes/UIMultiplePrizePopup.h"
#include "ui/GameSounds.h"
#include "ui/popups/InputBlock.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/popups/UIWaitingPopup.h"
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
        if (CostsMoney(product))
            listings.push_back({product.ID, product.PurchasePrice, product.PreviousPrice, Translation::Text(product.ID)});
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
    if (!row || CostsMoney(*row)) return Pay(product, std::move(ended));
    SoftPurchasesManager::Order order{product, {row->PurchasePrice, row->PurchaseCurrency, row->CurrencyType()}};
    if (row->ProductType == "type_bag") order.quantity = row->Amount;
    BuyFromBalance(order, {}, std::move(ended));
}

void Store::BuyFromBalance(const SoftPurchasesManager::Order& order, Contents contents, Ended ended) {
    const std::string id = order.product;
    const CostData& price = order.price;
    Tell(id, End::Cancelled);  // whoever ordered it before, and still waits
    buyers[id].ended = std::move(ended);
    if (!PlayerData::Instance()->CurrenciesData->CanAfford(price.CurrencyType, price.Cost)) {
        UIManager::Instance->Get<UIHeader>()->GoToShopFor(price.CurrencyType);
        Tell(id, End::Cancelled);
        return Settled.Raise(id, false);
    }
    buyers[id].asked = SoftPurchasesManager::Instance()->RequestSoftPurchase(order, [=, this](const auto& answer) {
        if (answer.Success()) return FinalizePurchase(id, *answer, contents);
        Tell(id, End::Failed);
        if (answer) Settled.Raise(id, false);
    });
}

/// Deals sell cards under the name of their club.
static std::vector<golf::user_info_update> WithCardsOfClubs(std::vector<golf::user_info_update> changes) {
    for (golf::user_info_update& change : changes) {
        if (change.type != golf::user_info_update::product || !ProductIdsMapper::ProductIsClub(change.product_id)) continue;
        const Club& club = *ClubsManager::Instance()->GetClub(change.product_id);
        change.product_id = club.Config->QuantityId;
        change.final_amount = std::max(club.Quantity, 0) + change.delta_amount;
    }
    return changes;
}

void Store::FinalizePurchase(const std::string& product, const golf::req& answer, const Contents& contents) {
    const golf::purchase_product_result& sold = *answer.purchase_product_response_data;
    Prizes goods = Delivery(answer).Take(WithCardsOfClubs(contents ? contents(sold) : sold.product_updates));
    if (buyers.contains(product))
        Tell(product, End::Bought, std::move(goods));
    else if (!goods.empty())
        Delivered.Raise(product, goods);
    Delivery::CreditAll(goods);
    Settled.Raise(product, true);
}

// With the player waiting

void Store::Checkout(const std::string& product, Bought bought) {
    if (!GolfNetworkManager::Instance()->IsConnected()) return UIFeedbackMessage::Say("feedback_error");
    Buy(product, WhenCheckedOut(std::move(bought)));
    Start(WaitFor(product));
}

void Store::CheckoutDeal(const SoftPurchasesManager::Order& order, Contents contents, Bought bought) {
    if (!GolfNetworkManager::Instance()->IsConnected()) return UIFeedbackMessage::Say("feedback_error");
    BuyFromBalance(order, std::move(contents), WhenCheckedOut(std::move(bought)));
    const bool isOrdered = buyers.contains(order.product);
    if (isOrdered && order.price.CurrencyType == CostData::HardCurrency) GameSounds::Play("collect_gems");
    Start(WaitFor(order.product));
}

IPurchases::Ended Store::WhenCheckedOut(Bought bought) {
    return [this, bought = std::move(bought)](End end, Prizes& goods) { EndCheckout(end, goods, bought); };
}

/// Most answers are there at once: a popup that only flashes up would look like a fault.
Routine Store::WaitFor(std::string product) {
    constexpr float withoutPopup = 0.4f;  // seconds
    if (!buyers.contains(product)) co_return;
    InputBlock atFirst = InputBlock::Hold();
    for (const double end = FrameTime::Now() + withoutPopup; FrameTime::Now() < end && buyers.contains(product);) co_await NextFrame();
    atFirst.Release();
    if (!buyers.contains(product)) co_return;
    UIManager::Instance->Get<UIWaitingPopup>()->Setup(Translation::Text("feedback_purchase_wait"));
    UIManager::Instance->Show<UIWaitingPopup>();
}

void Store::EndCheckout(End end, Prizes& goods, const Bought& bought) {
    UIManager::Instance->Hide<UIWaitingPopup>();
    if (end == End::Bought && bought)
        bought(goods);
    else if (end == End::Bought && !goods.empty())
        UIManager::Instance->Show<UIMultiplePrizePopup>()->Setup(std::exchange(goods, {}), {}, false);
    const bool isLinkLost = !GolfNetworkManager::Instance()->IsConnected();  // which says so by itself
    if (end == End::Failed && !isLinkLost) UIFeedbackMessage::Say("feedback_error");
    if (end == End::Pending) UIFeedbackMessage::Say("purchase_pending");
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
        golf::req request = golf::Message<golf::req::purchase_product_request>(
            {.purchase_id = paid.productId, .quantity = 1, .multiplier_codes = {paid.receipt}});
        const Question asked = Question::Ask<golf::req::purchase_product_response>(std::move(request), this, [=, this](const auto& answer) {
            if (!answer.Success()) return;  // the money is taken: it is asked for again
            hasPaid = true;
            Services::Get<ProductStore>().Finish(paid.receipt);
            FinalizePurchase(paid.productId, *answer);
        });
        if (const auto buyer = buyers.find(paid.productId); buyer != buyers.end()) buyer->second.asked = asked;
    }
}
