#include "tiers/UIStarterKitPopup.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/handlers/TierStarterKitsConfigurationHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "content/PackPictures.h"
#include "core/text/StringUtils.h"
#include "core/text/Translation.h"
#include "menu/doors/Purchases.h"
#include "tiers/TierStarterKitsManager.h"
#include "tiers/UITierItem.h"
#include "ui/screens/UIManager.h"

REGISTER(UIStarterKitPopup, UIPopup) {
    FIELDS(tierImage, clubsImage, ticketImage, headerDefaultRoot, headerGoldRoot, shinyEffect, tfPopupTitle, tfPopupDescr,
           tfTicketsQuantity, tfTotalTicketsValue, btBuy, price);
    METHODS(Signal_OnPopupCloseRelease, Signal_OnBuy);
}

static const TierStarterKitsData* KitData(int starterKitId) {
    return ConfigurationHandlers::Current().TierStarterKitsConfigs->StarterKitsByID.Find(starterKitId);
}
static const TierConfig* TierOf(int tierId) {
    return ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(tierId);
}

static std::string Large(int number) {
    return "<size=150%>" + std::to_string(number) + "<size=100%>";
}

bool UIStarterKitPopup::HasClock(int starterKitId) {
    const TierStarterKitsData* kit = KitData(starterKitId);
    return kit && !kit->WithoutTimer;
}

void UIStarterKitPopup::SetupPopup(int id) {
    if (IsHiding()) HideAtOnce();  // it forgets its tier when it has gone
    PackPictures::Loaded.RemoveAll(this);
    const TierConfig* tier = TierOf(id);
    const TierStarterKitsData* kit = tier ? KitData(tier->StarterKitId) : nullptr;
    tierId = kit ? id : 0;
    if (!kit) return;
    starterKitId = kit->ID;
    headerGoldRoot->SetActive(kit->ShowPopupHeaderGold);
    headerDefaultRoot->SetActive(!kit->ShowPopupHeaderGold);
    ShowLook();
    PackPictures::Loaded.Once(this, &UIStarterKitPopup::OnPictureLoaded);

    const uint64_t worth = static_cast<uint64_t>(kit->FreeTicketsAmount) * static_cast<uint64_t>(tier->GetFee());
    tfTicketsQuantity->SetRichText(Translation::Text("free_tickets_amount", {{"$n", Large(kit->FreeTicketsAmount)}}));
    tfTotalTicketsValue->SetRichText(Translation::Text(
        "starter_kit_worth", {{"$icon", "<sprite index=0>"}, {"$q", KDT::Core::StringUtils::FormatGroupSeparator(worth)}}));
}

/// As far as the kit's pack is there.
void UIStarterKitPopup::ShowLook() {
    const TierConfig* tier = TierOf(tierId);
    const TierStarterKitsData* kit = KitData(starterKitId);
    if (!tier || !kit) return;
    const TierStarterKitBundleData* look = TierStarterKitsManager::Instance()->GetTierStarterKitBundleData(starterKitId);
    const auto show = [](ImageView& image, Sprite* picture) {
        image.SetSprite(picture);
        image.Object().SetActive(picture != nullptr);
    };
    show(*clubsImage, look ? look->PopupImg.Get() : nullptr);
    show(*tierImage,
         tier->PackageName.empty() ? Sprite::Find(tier->InternalTierLogoSpriteName) : PackPictures::TierLogo(tier->PackageName));
    show(*ticketImage, UITierItem::TicketPicture(tier->FreeTicketId));
    if (!look) return;
    tfPopupTitle->SetKey(look->txName);
    tfPopupDescr->SetRichText(Translation::Text(
        look->txPopupDescr, {{"$n", Large(kit->ClubsAmount)}, {"$mat", "<material=\"TitleBold_Shiny\">"}, {"$/mat", "</material>"}}));
}

void UIStarterKitPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    if (shinyEffect) shinyEffect->SetActive(true);
    if (IPurchases* store = RoomAbove<IPurchases>()) store->OffersChanged.WhileActive(this, &UIStarterKitPopup::ShowPrice);
    ShowPrice();
}

void UIStarterKitPopup::InvokeHideEnd() {
    if (shinyEffect) shinyEffect->SetActive(false);
    PackPictures::Loaded.RemoveAll(this);
    tierId = 0;
    UIPopup::InvokeHideEnd();
}

void UIStarterKitPopup::OnFrame() {
    const bool isOver = tierId > 0 && (TierStarterKitsManager::IsOwned(starterKitId) ||
                                       TierStarterKitsManager::Instance()->GetPromoElapsedTime(starterKitId) < 0);
    if (isOver && !IsHiding()) UIManager::Instance->Hide(*this);
}

void UIStarterKitPopup::Signal_OnPopupCloseRelease() {
    UIManager::Instance->Hide(*this);
}

void UIStarterKitPopup::Signal_OnBuy() {
    RoomAbove<IPurchases>()->Checkout(Product());
}

std::string UIStarterKitPopup::Product() const {
    return ConfigurationHandlers::Current().ProductsDataConfigs->GetProductStringId(starterKitId);
}

void UIStarterKitPopup::ShowPrice() {
    const IPurchases* purchases = RoomAbove<IPurchases>();
    const std::optional<IPurchases::Offer> offer = purchases ? purchases->Find(Product()) : std::nullopt;
    btBuy->SetInteractable(offer.has_value());
    price->SetupAndActivate(offer ? offer->price : "-", false, "");
}
