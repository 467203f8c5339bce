#include "debug/offers/UIDebugOfferPlacesPage.h"

#include "engine/data/Text.h"
#include "promotions/offers/PromoManager.h"

using Corvalen::PromoSystem::PromoManager;

REGISTER(UIDebugOfferPlacesPage, UIDebugPage) {}

void UIDebugOfferPlacesPage::Write() {
    Line([] { return Format("{} offers are active.", PromoManager::Instance() ? PromoManager::Instance()->ActiveOffers().size() : 0); });
    Heading("In turn");
    Piece("sampleInTurn");
    Heading("All at once");
    Piece("sampleAllAtOnce");
}
