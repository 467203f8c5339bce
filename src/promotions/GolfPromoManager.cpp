#include "promotions/GolfPromoManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/player/PlayerData.h"
#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"
#include "gameplay/state/MatchState.h"
#include "menu/Menu.h"
#include "menu/doors/Purchases.h"
#include "promotions/GolfPromoDelegates.h"
#include "promotions/GolfPromoEvents.h"
#include "promotions/offers/SingleDisplayComponent.h"
#include "rewards/RoomsAbove.h"

using namespace Corvalen::PromoSystem;

REGISTER(GolfPromoManager) {}

// The run of the game

void GolfPromoManager::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IPromotions>(this);
    badge.emplace();
    pom.OnNewRun();
    lobbyButton.Changed.Do(this, [this] { LobbyButtonChanged.Raise(); });
    RewardMoments::LevelUpStarted.Once(this, &GolfPromoManager::TriggerLevelUpEvents);
    Menu::ShopShown.Once(this, &GolfPromoManager::TriggerShopEnterEvent);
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
    if (paused && Engine()) Engine()->SaveAllData();  // it may not come back
    if (!paused) lobbyButton.RemoveCurrentPromoIfInstalled();
}
void GolfPromoManager::OnQuit() {
    if (Engine()) Engine()->SaveAllData();
}
void GolfPromoManager::OnDestroy() {
    EndSession();
    Manager::OnDestroy();
}

// A session

void GolfPromoManager::StartSession(bool isNewUser, bool isFirstLogin) {
    const std::string& userId = PlayerData::Instance()->Id();
    badge->OnSessionState();
    auto content = std::make_unique<GolfDeliveryDelegate>();
    delivery = content.get();
    engine = std::make_unique<PromoManager>(
        PromoManager::Delegates{std::make_unique<GolfActionDelegate>(), std::make_unique<GolfDataAccessDelegate>(), std::move(content),
                                userId, std::make_unique<GolfLayoutDelegate>(), std::make_unique<GolfHalvernDelegate>()});
    ListenToEngine();
    RoomAbove<IPurchases>()->Settled.Once(this, &GolfPromoManager::OnPurchaseSettled);
    if (isNewUser && !isFirstLogin) {
        pom.OnPromoSystemReset();
        badge->OnPromoSystemReset();
    }
    lobbyButton.OnSessionState(userId);
    startedAt = RealTime::Now();
    areEventsHeld = true;
    delivery->RequestPromoConfiguration(*Engine());
    TriggerSessionStateEvents();
}

void GolfPromoManager::ListenToEngine() {
    Engine()->OfferIsReady.Once(this, &GolfPromoManager::OnOfferIsReady);
    Engine()->OfferActivated.Once(this, &GolfPromoManager::OnOfferActivated);
    Engine()->OfferDeactivated.Once(this, &GolfPromoManager::OnOfferDeactivated);
}

/// A server that says nothing doesn't hold anybody up for long; campaigns that come later are played all the same.
bool GolfPromoManager::AreLoaded() const {
    constexpr double longestWait = 30;  // seconds
    return Engine() && (delivery->AreConfigurationsLoaded() || RealTime::Now() > startedAt + longestWait);
}

// What happens in the game

void GolfPromoManager::Publish(const std::string& event) const {
    if (Engine()) Engine()->Publish(event);
}

void GolfPromoManager::TriggerSessionStateEvents() const {
    Publish(GolfPromoEvents::SessionStarted);
    Publish(GolfPromoEvents::UserLoggedIn);
    const auto realm = PlayerData::Instance()->LoginData.realm;
    if (realm == golf::create_session::facebook) Publish(GolfPromoEvents::UserLoggedInAsFacebook);
    if (realm == golf::create_session::guest) Publish(GolfPromoEvents::UserLoggedInAsGuest);
    Publish(RoomAbove<IPurchases>()->HasPaid() ? GolfPromoEvents::IsPayingUser : GolfPromoEvents::IsNonpayingUser);
}

void GolfPromoManager::TriggerLevelUpEvents() {
    const int level = PlayerData::Instance()->ActivityDetails->Level();
    Publish(GolfPromoEvents::PlayerLevelUp);
    Publish(GolfPromoEvents::PlayerLevelUpTo(level));
    Publish(level % 2 == 1 ? GolfPromoEvents::PlayerOddLevelUp : GolfPromoEvents::PlayerEvenLevelUp);
}

void GolfPromoManager::TriggerShopEnterEvent() {
    Publish(GolfPromoEvents::EnterShop);
}

void GolfPromoManager::OnPurchaseSettled(const std::string& product, bool isBought) {
    if (Engine()) Engine()->NotifyActionSuccess("Purchase", product, isBought);
}

// What offers do

PromoExtraInfo GolfPromoManager::ExtraDataOf(const std::string& promoId) {
    const PromoExtraInfo* known = ConfigurationHandlers::Current().PromoExtraDataConfigHandler->extraData.Find(promoId);
    return known ? *known : PromoExtraInfo{promoId, true, true, false, true};
}

bool GolfPromoManager::IsNewDeal(const std::string& promoId) {
    return ExtraDataOf(promoId).hasBubble && !GolfLobbyButton::IsLobbyButtonPromo(promoId);
}

void GolfPromoManager::OnOfferIsReady(OfferConfig& offer) {
    if (ExtraDataOf(offer.offerId).belongsToPomPromoSystem) pom.OnPomActivated(offer);
    badge->OnPromoActivation(offer.offerId);
    lobbyButton.OnOfferActivated(offer);
}

void GolfPromoManager::OnOfferActivated(OfferConfig& offer) {
    if (ExtraDataOf(offer.offerId).hasBubble) OfferWithBubbleBegan.Raise(offer.offerId);
}

void GolfPromoManager::OnOfferDeactivated(OfferConfig& offer) {
    if (ExtraDataOf(offer.offerId).belongsToPomPromoSystem) pom.OnPromoDeactivated(offer.offerId);
    lobbyButton.OnPromoDeactivated(offer);
    badge->OnPromoDeactivation(offer.offerId);
    OfferEnded.Raise(offer.offerId);
}

std::vector<std::string> GolfPromoManager::ActiveWithBubble() const {
    std::vector<std::string> ids;
    if (!Engine()) return ids;
    for (const Ref<Offer>& offer : Engine()->ActiveOffers())
        if (ExtraDataOf(offer->Config->offerId).hasBubble) ids.push_back(offer->Config->offerId);
    return ids;
}

int GolfPromoManager::TotalActiveAndWithBubbleOffers() const {
    return static_cast<int>(std::ranges::count_if(ActiveWithBubble(), IsNewDeal));
}

// For rooms below

IPromotions::ShopBadge GolfPromoManager::GetShopBadge() const {
    return {badge->GetState(), TotalActiveAndWithBubbleOffers(), badge->EnteredInShop(),
            pom.ExistsActivePromo() ? "Pom" : HasShopOffer() ? "Promo" : ""};
}

bool GolfPromoManager::IsOfferActive(const std::string& offer) const {
    const Offer* found = Engine() ? Engine()->FindOffer(offer) : nullptr;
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

std::string GolfPromoManager::LobbyButton() const {
    const Offer* offer = Engine() ? Engine()->FindOffer(lobbyButton.CurrentPromoId()) : nullptr;
    if (!offer || !offer->IsOfferActive() || !offer->IsReady()) return {};
    const PromotionDisplay* display = offer->GetDisplay(DisplayType::StartPageLobbyButton);
    return display ? GolfDeliveryDelegate::PackOf(display->Config.AssetPath) : "";
}

bool GolfPromoManager::OfferCoins() {
    if (const MatchState* match = MatchState::Instance()) LastNotAffordableTierId = match->CurrentSelectedTierId;
    Publish(GolfPromoEvents::Start("OutOfCoins"));
    for (const Ref<PromotionComponent>& place : PromoManager::DisplayComponents())
        if (auto* single = dynamic_cast<SingleDisplayComponent*>(place.Get()); single && single->displayType == DisplayType::OutOfCoins)
            return single->TryToShow();
    return false;
}
