#include "shop/dailydeals/UIShopDailyOffersSection.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/GeneralValues.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "core/text/Translation.h"
#include "core/text/UIUtils.h"
#include "customization/clubs/ClubsManager.h"
#include "engine/objects/Layout.h"
#include "engine/storage/Settings.h"
#include "shop/deals/DealCardMotion.h"
#include "shop/deals/UIShopDealDescriptionPopup.h"
#include "shop/freerewards/FreeCoinsDataHandler.h"

REGISTER(UIShopDailyOffersSection, UIScrollableArea) {
    FIELDS(tfSectionName, tfCountdown, offersRow, bigOffer, mediumOffer, freeCoins, freeRewardItem, clubCard);
}

static constexpr const char* animShownKey = "dealsAnimShown";

void UIShopDailyOffersSection::DoNotShowAnimation() {
    Settings::Player().SetInt(animShownKey, 1);
}

bool UIShopDailyOffersSection::ShouldExist() {
    return PlayerData::Instance()->ActivityDetails->Level() >= GeneralValues::GetMinLevelGroupShopRevampType() ||
           ConfigurationHandlers::Current().GeneralConfigs->GetGroupShopRevampTypes() != GroupShopRevampTypes::Default;
}

void UIShopDailyOffersSection::OnCreate(const std::any&, UISectionScroller&) {
    tfSectionName->SetKey("shop_category_dailyoffers");
    GolfDailyDealsManager& deals = *GolfDailyDealsManager::Instance();
    deals.OnDealsChanged.Once(this, &UIShopDailyOffersSection::OnDealsChanged);
    deals.OnDealsAreEnding.Once(this, &UIShopDailyOffersSection::OnDealsAreEnding);
    deals.OnDealCardUpdated.Once(this, &UIShopDailyOffersSection::OnDealCardUpdated);
    ClubsManager::Instance()->OnClubDataUpdate.Once(this, &UIShopDailyOffersSection::OnClubDataUpdate);
    clubCard->Tapped.Do(this, [] { UIShopDealDescriptionPopup::ShowDailyOffer(GolfDailyDealsManager::mainDeal); });
    SetupDailyOffer();
    SetupClubCard();
    if (deals.GetThisDealIsEndingIn5Secs()) SetupDealsEnding(false);
}

bool UIShopDailyOffersSection::OnShow(int, bool) {
    GolfDailyDealsManager& deals = *GolfDailyDealsManager::Instance();
    if (deals.IsDealNew()) {
        Settings::Player().SetInt(animShownKey, 0);
        deals.SaveCurrentDealsGenerationTimestamp();
    }
    if (Settings::Player().GetInt(animShownKey) < 1) ShowAnimationEnters();
    return true;
}

// Its cards

static bool IsClub(const DailyOffer& offer) {
    return ProductIdsMapper::ProductIsClub(offer.items.front().productId);
}

/// One large offer has the row for itself; else there are two places. The main deal comes here when it's something else than a club.
void UIShopDailyOffersSection::SetupDailyOffer() {
    for (const auto& item : allShopDealItems)
        if (item) item->Object().DestroyNow();
    allShopDealItems.clear();
    constexpr size_t places = 2;
    const auto add = [this](const DailyOffer& offer, const std::string& layout) {
        auto* item = Layout::Create(layout, offersRow.Get())->Get<UIDailyDealsOfferItem>();
        item->SetupDeal(offer);
        allShopDealItems.emplace_back(item);
    };
    const GolfDailyDealsManager& deals = *GolfDailyDealsManager::Instance();
    bool isFull = false;
    for (const DailyOffer& offer : deals.GetSpecialOffers()) {
        if (offer.OfferType == DailyDealType::SMALL) continue;
        const bool isBig = offer.OfferType == DailyDealType::BIG;
        if (isFull || (isBig && !allShopDealItems.empty())) break;
        add(offer, isBig ? bigOffer : mediumOffer);
        isFull = isBig || allShopDealItems.size() == places;
    }
    const DailyOffer* main = deals.GetCurrentOfferById(GolfDailyDealsManager::mainDeal);
    if (main && !IsClub(*main) && !isFull) add(*main, mediumOffer);
    offersRow->SetActive(!allShopDealItems.empty());
}

void UIShopDailyOffersSection::SetupClubCard() {
    const DailyOffer* deal = GolfDailyDealsManager::Instance()->GetCurrentOfferById(GolfDailyDealsManager::mainDeal);
    const bool isForSale = deal && IsClub(*deal);
    clubCard->Object().SetActive(isForSale);
    if (isForSale) clubCard->SetupDeal(deal->items.front().productId, deal->price);
}

// Deals come and go

void UIShopDailyOffersSection::OnDealsChanged() {
    clubCard->Get<DealCardMotion>()->Rest();
    SetupDailyOffer();
    SetupClubCard();
    if (Object().IsActive()) OnShow(0, false);  // else they make their entrance when the shop opens
}

void UIShopDailyOffersSection::OnDealsAreEnding() {
    SetupDealsEnding(true);
}

void UIShopDailyOffersSection::SetupDealsEnding(bool animated) {
    clubCard->SetNotBuyable(animated);
    for (const auto& item : allShopDealItems) item->SetNotBuyable(animated);
}

void UIShopDailyOffersSection::OnDealCardUpdated(const DailyOffer& offer) {
    for (const auto& item : allShopDealItems)
        if (item->DealId() == offer.offerID) item->SetupDeal(offer);
    if (offer.offerID == GolfDailyDealsManager::mainDeal) SetupClubCard();
    if (GolfDailyDealsManager::Instance()->GetThisDealIsEndingIn5Secs()) SetupDealsEnding(false);
}

void UIShopDailyOffersSection::OnClubDataUpdate(Club& club) {
    if (clubCard->clubItem->ClubId() == club.ID()) SetupClubCard();
}

/// The offers first, then the tiles below them that have something to give.
void UIShopDailyOffersSection::ShowAnimationEnters() {
    constexpr float betweenOffers = 0.35f, afterFirstOffer = 0.45f, afterEachOther = 0.3f, betweenTiles = 0.2f;  // seconds
    float offers = 0, tiles = 0;  // when the next offer comes, and the first tile
    for (const auto& offer : allShopDealItems) {
        offer->Get<DealCardMotion>()->AnimateEntrance(offers);
        offers += betweenOffers;
        tiles += tiles == 0 ? afterFirstOffer : afterEachOther;
    }
    struct Tile {
        const Component* view;
        bool isAvailable;
    };
    float place = 0, gaps = 0;  // among the tiles
    for (const auto& [view, isAvailable] :
         {Tile{freeCoins.Get(), FreeCoinsDataHandler::Instance()->IsFreeCoinsBonusReady()},
          Tile{freeRewardItem.Get(), freeRewardItem->IsPrizeAvailable()}, Tile{clubCard.Get(), clubCard->Object().IsActive()}}) {
        if (isAvailable && view->Object().IsActive())
            view->Get<DealCardMotion>()->AnimateEntrance(tiles + place * (betweenTiles - gaps));
        else
            gaps += betweenTiles * place;
        place++;
    }
    DoNotShowAnimation();
}

void UIShopDailyOffersSection::OnFrame() {
    const float left = GolfDailyDealsManager::Instance()->GetThisDealRemainingTime() - DealsClock::endingSeconds;
    if (left <= 0) return tfCountdown->SetKey("new_deals_coming");
    tfCountdown->SetRichText(Translation::Text("shop_deals_subtitle_2") + " <color=#cc2d30>" + UIUtils::SecondsToTimeString(left, "") +
                             "</color>");
}
