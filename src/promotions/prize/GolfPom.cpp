#include "promotions/prize/GolfPom.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/GeneralValues.h"
#include "config/player/PlayerData.h"
#include "engine/storage/Settings.h"
#include "net/Question.h"
#include "promotions/GolfPromoEvents.h"
#include "promotions/PromotionReports.h"
#include "promotions/offers/PromoManager.h"
#include "protocol/Boxes.h"
#include "protocol/Request.h"
#include "rewards/boxes/BoxesManager.h"

using Corvalen::PromoSystem::PromoManager;

static constexpr const char* sessionsKey = "ppk_scwcp";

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

void GolfPom::SetSessionsWithClaimedPrize(int count) {
    Settings::Player().SetInt(sessionsKey, count);
    Settings::Player().Save();
}

void GolfPom::OnNewRun() {
    SetSessionsWithClaimedPrize(Settings::Player().GetInt(sessionsKey) + 1);
}

void GolfPom::OnPromoSystemReset() {
    activePromo.reset();
    SetSessionsWithClaimedPrize(0);
}

void GolfPom::OnPomActivated(const Corvalen::PromoSystem::OfferConfig& offer) {
    if (!GeneralValues::GetPomIsEnabled()) return;
    const PomPromotion* promo = ConfigurationHandlers::Current().PomConfigHandler->promotions.Find(offer.offerId);
    if (promo) activePromo = *promo;
    EvaluatePromoShutDown();
    if (!activePromo) return;
    for (const char* others : {GolfPromoEvents::KillAllTierPromos, GolfPromoEvents::PomPromoActivation})
        PromoManager::Instance()->Publish(others);
}

void GolfPom::EvaluatePromoShutDown() {
    if (!HasBeenUnlocked()) return SetSessionsWithClaimedPrize(0);
    if (Settings::Player().GetInt(sessionsKey) <= GeneralValues::GetNumMaxSessionsWithClaimedPrize()) return;
    const std::string promo = activePromo->promoId;
    activePromo.reset();
    SetSessionsWithClaimedPrize(0);
    PromoManager::Instance()->Publish(GolfPromoEvents::Kill(promo));
}

void GolfPom::OnPromoDeactivated(const std::string& promoId) {
    if (!activePromo || activePromo->promoId != promoId) return;
    activePromo.reset();
    OnPomDeactivated.Raise();
}

// The prize

void GolfPom::OnPurchaseCollected() {
    if (!OnPomPurchaseCollcted.IsEmpty()) return OnPomPurchaseCollcted.Raise();
    if (BoxesManager::Instance()->GetAllBoxesAmount() > 0) BoxesManager::Instance()->OpenMultipleBox(true);
}

void GolfPom::ClaimFinalPrize() {
    BoxesManager& boxes = *BoxesManager::Instance();
    if (!IsElegibleForFinalPrize()) return boxes.OnProgressiveChestResponse({}, false);  // it ended meanwhile: nobody waits
    golf::req request;
    request.type = golf::req::pom_prize_request;
    request.pom_id = activePromo->promoId;
    const std::string promo = activePromo->promoId;
    const int prize = activePromo->rewardItemId;
    Question::Ask(std::move(request), golf::req::bag_response, &boxes, [=, &boxes](const Question::Answer& answer) {
        const auto* opened = answer.Success(&golf::req::bag_response_data);
        if (!opened) return boxes.OnProgressiveChestResponse({}, false);  // the page needn't wait
        boxes.TakeBag(answer);
        if (std::ranges::find(opened->items_won, prize, &golf::item_won::items_id) == opened->items_won.end()) return;
        SetSessionsWithClaimedPrize(0);
        PromotionReports::PrizeRedeemed.Raise(promo);
    });
}
