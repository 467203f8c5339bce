#include "rewards/prizes/UIGenericPrizePopup.h"

#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "menu/CollectCurrency.h"
#include "rewards/SecondsOrTap.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/prizes/ProductPicture.h"
#include "ui/popups/ShopParticles.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIGenericPrizePopup, UIPopup) {
    Field("TfTitle", &UIGenericPrizePopup::TfTitle);
    Field("TfAwardLabel", &UIGenericPrizePopup::TfAwardLabel);
    Field("TfRewardDescription", &UIGenericPrizePopup::TfRewardDescription);
    Field("continueBtn", &UIGenericPrizePopup::continueBtn);
    Field("IconProduct", &UIGenericPrizePopup::IconProduct);
    Field("RaysRoot", &UIGenericPrizePopup::RaysRoot);
    Field("ItemParticles", &UIGenericPrizePopup::ItemParticles);
    Method("Signal_OnContinueRelease", &UIGenericPrizePopup::Signal_OnContinueRelease);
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
    earning->Credit();  // one that still waits
    prize = next;
    earning = Earning(next.productId, next.amount);
}

void UIGenericPrizePopup::SetupTexts(const std::string& awardTag) {
    TfAwardLabel->Object().SetActive(true);
    TfAwardLabel->SetKey(awardTag);
}

void UIGenericPrizePopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    ShopParticles::Stop();
    collecting = false;
    const ProductPicture picture = ProductPicture::Of(prize->productId);
    TfTitle->SetKey(prize->titleKey);
    TfAwardLabel->Object().SetActive(false);
    TfRewardDescription->SetText(picture.Describe(prize->amount));
    IconProduct->SetSprite(picture.sprite);
    const bool isBox = BoxesManager::IsBox(prize->productId);
    RaysRoot->SetActive(!isBox);
    ItemParticles->SetActive(isBox);
    continueBtn->Object().SetActive(true);
    AppStateManager::ChangeMinor("GenericPrizePopup");
}

void UIGenericPrizePopup::Signal_OnContinueRelease() {
    if (IsHiding() || std::exchange(collecting, true)) return;
    continueBtn->Object().SetActive(false);
    if (ProductIdsMapper::ProductIsTimedBag(prize->productId)) {
        BoxesManager::Instance()->OpenPrizeBox(prize->productId, BoxOpening::FacebookLoginPrize,
                                               PlayerData::Instance()->FacebookLoginPrize.timedBagItems);
        Start(ClosePopupInternalDelayed(0));
    } else {
        CollectCurrency(*earning, IconProduct->Object().Position());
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
    earning->Credit();  // closed by something else
    if (AppStateManager* state = AppStateManager::Instance()) state->Back();
    if (const auto collected = std::exchange(prize->collected, {})) collected();
}
