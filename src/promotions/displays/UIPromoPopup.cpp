#include "promotions/displays/UIPromoPopup.h"

#include "config/handlers/PromotionsConfigurationHandlers.h"
#include "promotions/GolfPromoManager.h"
#include "promotions/displays/UIPromoGfx.h"
#include "ui/states/AppStateManager.h"

REGISTER(OfferPopup, UIPopup) {
    Field("contentRoot", &OfferPopup::contentRoot);
    Field("exitButton", &OfferPopup::exitButton);
    Field("shield", &OfferPopup::shield);
    Method("Signal_OnCloseRelease", &OfferPopup::Signal_OnCloseRelease);
    Method("InvokeCloseCallback", &OfferPopup::InvokeCloseCallback);
}
REGISTER(UIPromoPopup, OfferPopup) {}

void OfferPopup::SetVisualComponentObject(SceneObject& layout, std::function<void()> closed) {
    if (visualComponentObject) visualComponentObject->Destroy();
    visualComponentObject = &layout;
    closeDisplayCallback = std::move(closed);
    canBeDismissedOnBgTap = true;
    if (UIPromoGfx* offer = layout.GetInChildren<UIPromoGfx>(true)) {
        offer->RefreshContents();
        offer->SetupAdditionalGfx(HasAdditionalGfx());
        if (offer->GetOffer()) canBeDismissedOnBgTap = GolfPromoManager::ExtraDataOf(offer->GetOffer()->Name()).popupCanBeDismissedOnTap;
    }
    layout.SetParent(contentRoot.Get(), Keep::Local);
    RectPlace::Of(layout).SetAnchoredPosition({});
    SceneObject* corner = layout.FindDeep("exit_button_container");
    exitButton->SetParent(corner ? corner : contentRoot.Get(), Keep::Local);
    exitButton->SetAsLastSibling();
}

void OfferPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    shield->SetActive(true);
    if (visualComponentObject) {
        visualComponentObject->SetActive(true);
        if (UIPromoGfx* offer = visualComponentObject->GetInChildren<UIPromoGfx>()) offer->RefreshPrices();
    }
}

void OfferPopup::InvokeShowEnd() {
    UIPopup::InvokeShowEnd();
    shield->SetActive(false);
}

void OfferPopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    exitButton->SetParent(contentRoot.Get(), Keep::Local);  // it outlives the layout
    if (visualComponentObject) visualComponentObject->Destroy();
    visualComponentObject = nullptr;
    InvokeCloseCallback();
}

void OfferPopup::InvokeCloseCallback() {
    if (const auto closed = std::exchange(*closeDisplayCallback, {})) closed();
}

void OfferPopup::Signal_OnCloseRelease() {
    if (canBeDismissedOnBgTap) InvokeCloseCallback();
}

// Over the home page

void UIPromoPopup::InvokeShowStart() {
    OfferPopup::InvokeShowStart();
    AppStateManager::ChangeMinor("UIPromoPopup");
}

void UIPromoPopup::InvokeHideStart() {
    OfferPopup::InvokeHideStart();
    if (AppStateManager* state = AppStateManager::Instance()) state->Back();
}
