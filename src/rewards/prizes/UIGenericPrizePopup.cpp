#include "rewards/prizes/UIGenericPrizePopup.h"

#include "config/player/ProductIdsMapper.h"
#include "menu/CollectCurrency.h"
#include "rewards/Delivery.h"
#include "rewards/SecondsOrTap.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/prizes/ProductPicture.h"
#include "ui/popups/ShopParticles.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIGenericPrizePopup, UIPopup) {
    FIELDS(TfTitle, TfAwardLabel, TfRewardDescription, continueBtn, IconProduct, RaysRoot, ItemParticles);
    METHODS(Signal_OnContinueRelease);
}
REGISTER(PrizePopupService) {}

void PrizePopupService::OnWake() {
    ServeRoomsBelow<IPrizePopup>(this);
}

void PrizePopupService::Show(const Prize& prize) {
    auto* popup = UIManager::Instance->Get<UIGenericPrizePopup>();
    popup->Setup(prize);
    UIManager::Instance->Show(*popup);
}

void UIGenericPrizePopup::Setup(const IPrizePopup::Prize& next) {
    if (IsHiding()) HideAtOnce();  // what the last one does when it has gone is its own
    Credit();                      // one that still waits
    prize = next;
}

void UIGenericPrizePopup::Credit() {
    if (prize->item) prize->item->earning.Credit();
    Delivery::CreditAll(std::exchange(prize->contents, {}));
}

void UIGenericPrizePopup::SetupTexts(const std::string& awardTag) {
    TfAwardLabel->Object().SetActive(true);
    TfAwardLabel->SetKey(awardTag);
}

void UIGenericPrizePopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    ShopParticles::Stop();
    collecting = false;
    const BoxItem& item = *prize->item;
    const ProductPicture picture = ProductPicture::Of(item.id);
    TfTitle->SetKey(prize->titleKey);
    TfAwardLabel->Object().SetActive(false);
    TfRewardDescription->SetText(picture.Describe(item.quantity));
    IconProduct->SetSprite(picture.sprite);
    const bool isBox = BoxesManager::IsBox(item.id);
    RaysRoot->SetActive(!isBox);
    ItemParticles->SetActive(isBox);
    continueBtn->Object().SetActive(true);
    AppStateManager::ChangeMinor("GenericPrizePopup");
}

void UIGenericPrizePopup::Signal_OnContinueRelease() {
    if (IsHiding() || std::exchange(collecting, true)) return;
    continueBtn->Object().SetActive(false);
    const int product = prize->item->id;
    if (ProductIdsMapper::ProductIsTimedBag(product)) {
        BoxesManager::Instance()->OpenPrizeBox(product, BoxOpening::FacebookLoginPrize, std::exchange(prize->contents, {}));
        Start(ClosePopupInternalDelayed(0));
    } else {
        CollectCurrency(prize->item->earning, IconProduct->Object().Position());
        Start(ClosePopupInternalDelayed(1.4f));
    }
    if (const auto callback = std::exchange(*startCollectCallback, {})) callback(*this);
}

Routine UIGenericPrizePopup::ClosePopupInternalDelayed(float seconds) {
    if (seconds > 0) co_await SecondsOrTap(seconds);
    UIManager::Instance->Hide(*this);
}

void UIGenericPrizePopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    ShopParticles::Play();
    Credit();  // closed by something else
    AppStateManager::StepBack();
    if (const auto collected = std::exchange(prize->collected, {})) collected();
}
