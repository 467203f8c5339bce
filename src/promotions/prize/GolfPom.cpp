#include "promotions/prize/GolfPom.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/GeneralValues.h"
#include "config/player/PlayerData.h"
#include "engine/storage/Settings.h"
#include "net/Question.h"
#include "promotions/GolfPromoEvents.h"
#include "promotions/PromotionReports.h"
#include "protocol/Boxes.h"
#include "protocol/Message.h"
#include "protocol/Request.h"
#include "rewards/boxes/BoxesManager.h"

using Orv_Pom::PomPersistence;

// What is kept

static constexpr const char* sessionsKey = "ppk_scwcp";

int Orv_Pom::PomPersistence::NumSessionsCounterWithClaimedPrize() {
    return Settings::Player().GetInt(sessionsKey);
}
void Orv_Pom::PomPersistence::Set(int count) {
    Settings::Player().SetInt(sessionsKey, count);
}

// What the sheet knows

bool GolfPom::IsPomEnabled() {
    return GeneralValues::GetPomIsEnabled();
}
int GolfPom::NumMaxSessionsWithClaimedPrize() {
    return GeneralValues::GetNumMaxSessionsWithClaimedPrize();
}

// What the player has of it

int GolfPom::NumOwnedItems(const PomPromoItem& item) {
    const ProductInfo* owned = PlayerData::Instance()->UserProducts->GetProductInfo(item.itemId);
    return owned ? owned->quantity : 0;
}

int GolfPom::OwnCards() const {
    return activePromo ? static_cast<int>(std::ranges::count_if(activePromo->items, OwnsAllRequired)) : 0;
}

bool GolfPom::HasBeenUnlocked() const {
    return activePromo && PlayerData::Instance()->UserProducts->IsProductOwned(activePromo->rewardItemId);
}

bool GolfPom::IsElegibleForFinalPrize() const {
    return activePromo && !HasBeenUnlocked() && std::ranges::all_of(activePromo->items, OwnsAllRequired);
}

// Its time

void GolfPom::OnPromoSystemReset() {
    activePromo.reset();
    ResetSessionsCounterWithClaimedPrize();
}

void GolfPom::OnPomActivated(const Corvalen::PromoSystem::OfferConfig& offer) {
    if (!IsPomEnabled()) return;
    const PomPromotion* promo = ConfigurationHandlers::Current().PomConfigHandler->promotions.Find(offer.offerId);
    if (promo) activePromo = *promo;
    EvaluatePromoShutDown();
    if (activePromo) GolfPromoEvents::TriggerPomEventsToSuppressOtherPromos();
}

void GolfPom::EvaluatePromoShutDown() {
    if (!HasBeenUnlocked()) return ResetSessionsCounterWithClaimedPrize();
    if (PomPersistence::NumSessionsCounterWithClaimedPrize() <= NumMaxSessionsWithClaimedPrize()) return;
    const std::string promo = activePromo->promoId;
    activePromo.reset();
    ResetSessionsCounterWithClaimedPrize();
    GolfPromoEvents::TriggerKillEvent(promo);
}

void GolfPom::OnPromoDeactivated(const std::string& promoId) {
    if (!activePromo || activePromo->promoId != promoId) return;
    activePromo.reset();
    OnPomDeactivated.Raise();
}

// The prize

void GolfPom::OnPomPurchaseCollectedHandler() {
    if (!OnPomPurchaseCollcted.IsEmpty()) return OnPomPurchaseCollcted.Raise();
    if (BoxesManager::Instance()->GetAllBoxesAmount() > 0) BoxesManager::Instance()->OpenMultipleBox(true);
}

void GolfPom::ClaimFinalPrize() {
    BoxesManager& boxes = *BoxesManager::Instance();
    if (!IsElegibleForFinalPrize()) return boxes.OnProgressiveChestResponse({}, false);  // it ended meanwhile: nobody waits
    golf::req request = golf::Message<golf::req::pom_prize_request>(activePromo->promoId);
    Question::Ask<golf::req::bag_response>(std::move(request), &boxes, [this, &boxes](const auto& answer) {
        const auto* opened = answer.Success();
        if (!opened) return boxes.OnProgressiveChestResponse({}, false);  // the page needn't wait
        boxes.OnOpenBoxResponse(answer);
        OnPrizesReceived(opened->items_won);
    });
}

void GolfPom::OnPrizesReceived(const std::vector<golf::item_won>& items) const {
    if (!HasBeenUnlocked() || std::ranges::find(items, activePromo->rewardItemId, &golf::item_won::items_id) == items.end()) return;
    PromotionReports::PrizeRedeemed.Raise(activePromo->promoId);
    ResetSessionsCounterWithClaimedPrize();
}
