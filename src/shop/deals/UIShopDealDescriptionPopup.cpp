#include "shop/deals/UIShopDealDescriptionPopup.h"

#include <algorithm>

#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "core/text/Translation.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "shop/dailydeals/GolfDailyDealsManager.h"
#include "shop/dailydeals/OfferTexts.h"
#include "shop/deals/DealsManager.h"
#include "ui/GameSounds.h"
#include "ui/popups/ShopParticles.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIShopDealDescriptionPopup, UIPopup) {
    FIELDS(tfTitle, tfDescription, tfLeft, clubItem, items, itemsRoot, plus, btBuy, btOk, price);
    METHODS(Signal_OnBuyRelease);
}

using Ids = ProductIdsMapper;

// Opening

void UIShopDealDescriptionPopup::ShowClubDeal(int index) {
    auto& popup = *UIManager::Instance->Get<UIShopDealDescriptionPopup>();
    popup.idxCard = index;
    popup.dailyOffer.clear();
    UIManager::Instance->Show(popup);
}
void UIShopDealDescriptionPopup::ShowDailyOffer(const std::string& offer) {
    auto& popup = *UIManager::Instance->Get<UIShopDealDescriptionPopup>();
    popup.idxCard = -1;
    popup.dailyOffer = offer;
    UIManager::Instance->Show(popup);
}

void UIShopDealDescriptionPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    ShopParticles::Stop();
    clubItem->OnClick.Once(this, &UIShopDealDescriptionPopup::OnClubReleased);
    DealsManager& clubDeals = *DealsManager::Instance();
    clubDeals.OnDealCardUpdated.WhileActive(this, &UIShopDealDescriptionPopup::OnDealCardUpdated);
    clubDeals.OnDealsChanged.WhileActive(this, &UIShopDealDescriptionPopup::HideIfGone);
    clubDeals.OnDealsAreEnding.WhileActive(this, &UIShopDealDescriptionPopup::Close);
    GolfDailyDealsManager& dailyDeals = *GolfDailyDealsManager::Instance();
    dailyDeals.OnDealCardUpdated.WhileActive(this, &UIShopDealDescriptionPopup::OnOfferUpdated);
    dailyDeals.OnDealsChanged.WhileActive(this, &UIShopDealDescriptionPopup::HideIfGone);
    dailyDeals.OnDealsAreEnding.WhileActive(this, &UIShopDealDescriptionPopup::Close);
    SetupData();
    AppStateManager::ChangeMinor("ShopDealDescriptionPopup");
}

void UIShopDealDescriptionPopup::InvokeHideEnd() {
    ShopParticles::Play();
    AppStateManager::StepBack();
    UIPopup::InvokeHideEnd();
}

// What it shows

const PriceLadder* UIShopDealDescriptionPopup::Ladder() const {
    if (const ShopCard* card = DealsManager::Instance()->GetThisDealCard(idxCard)) return &card->price;
    const DailyOffer* offer = GolfDailyDealsManager::Instance()->GetCurrentOfferById(dailyOffer);
    return offer ? &offer->price : nullptr;
}

std::vector<int> UIShopDealDescriptionPopup::OnSale() const {
    if (const ShopCard* card = DealsManager::Instance()->GetThisDealCard(idxCard)) return {card->productId};
    std::vector<int> products;
    if (const DailyOffer* offer = GolfDailyDealsManager::Instance()->GetCurrentOfferById(dailyOffer))
        for (const OfferItemData& item : offer->items) products.push_back(item.productId);
    return products;
}

int UIShopDealDescriptionPopup::ClubOnSale() const {
    const std::vector<int> products = OnSale();
    return products.size() == 1 && Ids::ProductIsClub(products.front()) ? products.front() : 0;
}

void UIShopDealDescriptionPopup::SetupData() {
    shown = OnSale();
    if (shown.empty()) return Close();
    const int clubId = ClubOnSale();
    clubItem->Object().SetActive(clubId > 0);
    itemsRoot->SetActive(clubId == 0);
    tfLeft->Object().SetActive(clubId > 0);
    if (clubId > 0) {
        const Club& club = *ClubsManager::Instance()->GetClub(clubId);
        tfTitle->SetKey(club.Config->Tag + "_name");
        tfDescription->SetKey("buy_one_card_label");
        clubItem->Setup(club, false, true);
    } else {
        const DailyOffer& offer = *GolfDailyDealsManager::Instance()->GetCurrentOfferById(dailyOffer);
        tfTitle->SetText(OfferTexts::Title(offer));
        tfDescription->SetText(OfferTexts::Description(offer));
        ShowItems(offer);
    }
    ShowPrice();
}

void UIShopDealDescriptionPopup::ShowItems(const DailyOffer& offer) {
    for (size_t i = 0; i < items.size(); i++) {
        const bool isThere = i < offer.items.size();
        items[i]->Object().SetActive(isThere);
        if (isThere) items[i]->Setup(BoxItem::Announce(offer.items[i].productId, offer.items[i].productQuantity));
        items[i]->tfDescr->Object().SetActive(offer.items.size() > 1);  // else the title says it
    }
    plus->SetActive(offer.items.size() > 1);
    itemsRoot->SetLocalScale(Vector3::one * (offer.items.size() > 1 ? 1.4f : 1.9f));
}

void UIShopDealDescriptionPopup::ShowPrice() {
    const PriceLadder& ladder = *Ladder();
    const bool canBuy = ladder.GetCanBeBought(), isClub = ClubOnSale() > 0;
    btBuy->SetActive(canBuy);
    btOk->SetActive(!canBuy);
    price->SetupAndActivate(ladder.GetPrice(), ladder.GetCurrency());
    tfDescription->Object().SetActive(canBuy || !isClub);
    if (!isClub) return;
    tfLeft->SetText(canBuy ? "x" + std::to_string(ladder.GetRemaining()) + " " + Translation::Text("cards_left_label")
                           : Translation::Text("no_cards_left_label"));
}

/// The card tells of taps on clubs that the player owns, and then shows what has changed.
void UIShopDealDescriptionPopup::OnClubReleased(UIClubItem& tapped) {
    ClubsManager& clubs = *ClubsManager::Instance();
    if (!clubs.IsEquipped(tapped.ClubId())) clubs.EquipClub(tapped.ClubId());
}

// Buying

void UIShopDealDescriptionPopup::Signal_OnBuyRelease() {
    if (IsAnimating()) return;
    if (idxCard >= 0) return DealsManager::Instance()->BuyDealCardRequest(idxCard);
    GolfDailyDealsManager::Instance()->TryBuyDeal(dailyOffer, [self = Ref<UIShopDealDescriptionPopup>(this)](Prizes& goods) {
        if (self && self->IsShown()) self->PurchaseFeedback(goods);
    });
}

void UIShopDealDescriptionPopup::OnDealCardUpdated(int index, const ShopCard&) {
    if (index != idxCard) return;
    GameSounds::Play("menu_money_in");
    clubItem->AnimateExpFromCurrentToActual();
    ShowPrice();
}

void UIShopDealDescriptionPopup::OnOfferUpdated(const DailyOffer& offer) {
    if (offer.offerID == dailyOffer) ShowPrice();
}

void UIShopDealDescriptionPopup::PurchaseFeedback(Prizes& goods) {
    if (ClubOnSale() > 0) {
        GameSounds::Play("menu_money_in");
        return clubItem->AnimateExpFromCurrentToActual();
    }
    for (size_t i = 0; i < std::min(goods.size(), items.size()); i++) ShowAsOwned(*items[i], goods[i]);
    const auto isMoney = [](const auto& prize) { return Ids::ProductIsSoftCurrency(prize->id) || Ids::ProductIsHardCurrency(prize->id); };
    if (std::ranges::all_of(goods, isMoney)) Start(CloseSoon());
}

/// A surprise is known now. What the ball can wear it does at once.
void UIShopDealDescriptionPopup::ShowAsOwned(UIPrizeItem& item, const std::shared_ptr<BoxItem>& bought) {
    const int id = bought->id;
    item.Setup(bought);
    item.tfDescr->Object().SetActive(true);
    item.Collect(true);
    if (!Ids::ProductIsForBall(id)) return;
    PlayerCustomizationDataManager::Instance()->EquipBallItem(id);
    PlayerData::Instance()->UserProducts->UpdateNewItems(id);
    tfLeft->Object().SetActive(true);
    tfLeft->SetKey("item_equipped");
}

Routine UIShopDealDescriptionPopup::CloseSoon() {
    btBuy->SetActive(false);
    co_await Seconds(1);
    Close();
}

void UIShopDealDescriptionPopup::HideIfGone() {
    if (!Ladder() || OnSale() != shown) return Close();
    ShowPrice();
}
void UIShopDealDescriptionPopup::Close() {
    UIManager::Instance->Hide(*this);
}
