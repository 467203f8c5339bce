#include "promotions/GolfPromoManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/player/PlayerData.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"
#include "gameplay/state/MatchState.h"
#include "menu/Menu.h"
#include "menu/doors/Purchases.h"
#include "menu/doors/Shop.h"
#include "promotions/GolfPromoDelegates.h"
#include "promotions/GolfPromoEvents.h"
#include "promotions/PromoExtraData.h"
#include "promotions/displays/GolfTimerDelegate.h"
#include "promotions/offers/SingleDisplayComponent.h"
#include "promotions/prize/Mlp.h"
#include "rewards/RoomsAbove.h"

using namespace Corvalen::PromoSystem;

REGISTER(GolfPromoManager) {}

// The run of the game

void GolfPromoManager::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IPromotions>(this);
    badge.emplace().Changed.Do(this, [this] { ShopBadgeChanged.Raise(); });
    Orv_Pom::PomPersistence::OnNewSession();
    lobbyButton.Changed.Do(this, [this] { LobbyButtonChanged.Raise(); });
    RewardMoments::LevelUpStarted.Once(this, &GolfPromoManager::OnLevelUp);
    Menu::ShopShown.Once(this, &GolfPromoManager::OnShopShown);
}

void GolfPromoManager::OnFrame() {
    if (!Engine()) return;
    Engine()->SetCurrentTimestamp(PromoTime::Now());
    if (areEventsHeld && AreLoaded()) {
        areEventsHeld = false;
        Engine()->PublishQueuedEvents();
    }
}

void GolfPromoManager::OnPause(bool paused) {
    paused ? SavePromoData() : lobbyButton.RemoveCurrentPromoIfInstalled();
}
void GolfPromoManager::OnQuit() {
    SavePromoData();
}
void GolfPromoManager::OnDestroy() {
    SaveAllDataAndCleanUp();
    Manager::OnDestroy();
}

void GolfPromoManager::SavePromoData() {
    if (Engine()) Engine()->SaveAllData();
}

// A session

void GolfPromoManager::OnSessionState() {
    badge->OnSessionState();
    lobbyButton.OnSessionStateReceived(PlayerData::Instance()->Id());
    CreatePromoSystem();
    RoomAbove<IPurchases>()->Settled.Once(this, &GolfPromoManager::OnPurchaseSettled);
    startedAt = RealTime::Now();
    areEventsHeld = true;
    delivery->RequestPromoConfiguration(*Engine());
    unloading.Stop();
    unloading = Start(UnloadLayouts());
}

Routine GolfPromoManager::UnloadLayouts() {
    constexpr float pause = 10;  // seconds: longer than any offer takes to leave
    while (Engine()) {
        co_await Seconds(pause);
        if (Engine() && AreLoaded()) delivery->UnloadLayouts();
    }
}

void GolfPromoManager::CreatePromoSystem() {
    auto content = std::make_unique<GolfDeliveryDelegate>();
    delivery = content.get();
    engine = std::make_unique<PromoManager>(
        PromoManager::Delegates{std::make_unique<GolfActionDelegate>(), std::make_unique<GolfDataAccessDelegate>(), std::move(content),
                                PlayerData::Instance()->Id(), std::make_unique<GolfLayoutDelegate>(),
                                std::make_unique<GolfHalvernDelegate>(), std::make_unique<GolfTimerDelegate>()});
    Engine()->OfferIsReady.Once(this, &GolfPromoManager::OnOfferActivated);
    Engine()->OnOfferActivated.Once(this, &GolfPromoManager::OnOfferSetStateActive);
    Engine()->OnOfferDeactivated.Once(this, &GolfPromoManager::OnOfferDeactivated);
    Engine()->delegates.mayHappen = [this](const std::string& event) {
        return GolfPromoEvents::IsKnown(event, [this](std::string_view offer) { return Engine()->GetOffer(offer) != nullptr; });
    };
}

void GolfPromoManager::ResetPromotionsAndBadgesState(bool userChanged, bool isFirstLogin) {
    if (userChanged && !isFirstLogin) {
        pom.OnPromoSystemReset();
        badge->OnPromoSystemReset();
    }
    lobbyButton.OnPromoSystemReset();
}

/// A server that says nothing doesn't hold anybody up for long; campaigns that come later are played all the same.
bool GolfPromoManager::AreLoaded() const {
    constexpr double longestWait = 30;  // seconds
    return Engine() && (delivery->AreConfigurationsLoaded() || RealTime::Now() > startedAt + longestWait);
}

// What happens in the game

void GolfPromoManager::OnLevelUp() {
    GolfPromoEvents::TriggerLevelUpEvents();
}
void GolfPromoManager::OnShopShown() {
    GolfPromoEvents::TriggerShopEnterEvent();
}

void GolfPromoManager::OnPurchaseSettled(const std::string& product, bool isBought) {
    const ProductData* row = ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(product);
    constexpr float cents = 100;
    if (isBought && row && row->PurchaseType == "inapp_purchase") Mlp::SetNewValue(static_cast<float>(row->PurchasePrice) / cents);
    if (Engine()) Engine()->NotifyActionSuccess("Purchase", product, isBought);
}

// What offers do

bool GolfPromoManager::IsNewDeal(const std::string& promoId) {
    return PromoExtraData::PromoHasBubble(promoId) && !GolfLobbyButton::IsLobbyButtonPromo(promoId);
}

void GolfPromoManager::OnOfferActivated(OfferConfig& offer) {
    if (PromoExtraData::BelongsToPomPromoSystem(offer.offerId)) pom.OnPomActivated(offer);
    badge->OnPromoActivation(offer.offerId);
    lobbyButton.OnOfferActivated(offer);
}

/// Only for offers that change what it sells.
void GolfPromoManager::RefreshShop(const OfferConfig& offer) {
    IShop* shop = offer.storeChanges.empty() ? nullptr : RoomAbove<IShop>();
    if (shop) shop->RefreshItems();
}

void GolfPromoManager::OnOfferSetStateActive(OfferConfig& offer) {
    RefreshShop(offer);
    if (PromoExtraData::PromoHasBubble(offer.offerId)) OfferWithBubbleBegan.Raise(offer.offerId);
}

void GolfPromoManager::OnOfferDeactivated(OfferConfig& offer) {
    RefreshShop(offer);
    if (PromoExtraData::BelongsToPomPromoSystem(offer.offerId)) pom.OnPromoDeactivated(offer.offerId);
    lobbyButton.OnPromoDeactivated(offer);
    badge->OnPromoDeactivation(offer.offerId);
    OfferEnded.Raise(offer.offerId);
}

std::vector<std::string> GolfPromoManager::ActiveAndWithBubbleOffers() const {
    std::vector<std::string> ids;
    if (!Engine()) return ids;
    for (const Ref<Offer>& offer : Engine()->ActiveOffers())
        if (PromoExtraData::PromoHasBubble(offer->Config->offerId)) ids.push_back(offer->Config->offerId);
    return ids;
}

int GolfPromoManager::TotalActiveAndWithBubbleOffers() const {
    return static_cast<int>(std::ranges::count_if(ActiveAndWithBubbleOffers(), IsNewDeal));
}

// For rooms below

IPromotions::ShopBadge GolfPromoManager::GetShopBadge() const {
    return {badge->GetState(), TotalActiveAndWithBubbleOffers(), badge->EnteredInShop(),
            pom.ExistsActivePromo() ? "Pom"
            : HasShopOffer()        ? "Promo"
                                    : ""};
}

bool GolfPromoManager::IsOfferActive(const std::string& offer) const {
    const Offer* found = Engine() ? Engine()->GetOffer(offer) : nullptr;
    return found && found->IsOfferActive();
}

bool GolfPromoManager::WantsStartPagePopup() const {
    return Engine() && Engine()->HasActiveOffersForDisplay(DisplayType::StartPagePopup);
}

bool GolfPromoManager::HasShopOffer() const {
    return Engine() && std::ranges::any_of(Engine()->ActiveOffers(), [](const Ref<Offer>& offer) {
               return offer->IsReady() && offer->GetDisplay(DisplayType::ShopOffersSection);
           });
}

std::optional<std::string> GolfPromoManager::TryGetReplacementProduct(const std::string& product) const {
    return Engine() ? Engine()->TryGetReplacementProduct(product) : std::nullopt;
}

std::string GolfPromoManager::LobbyButtonLayout() const {
    const Offer* offer = Engine() ? Engine()->GetOffer(lobbyButton.CurrentPromoId()) : nullptr;
    if (!offer || !offer->IsOfferActive() || !offer->IsReady()) return {};
    const PromotionDisplay* display = offer->GetDisplay(DisplayType::StartPageLobbyButton);
    return display ? GolfDeliveryDelegate::PackOf(display->Config.AssetPath) : "";
}

bool GolfPromoManager::OfferCoins() {
    if (const MatchState* match = MatchState::Instance()) LastNotAffordableTierId = match->CurrentSelectedTierId;
    GolfPromoEvents::TriggerStartEvent("OutOfCoins");
    for (const Ref<PromotionComponent>& place : PromoManager::DisplayComponents())
        if (auto* single = dynamic_cast<SingleDisplayComponent*>(place.Get()); single && single->displayType == DisplayType::OutOfCoins)
            return single->TryToShow();
    return false;
}
