#include "promotions/displays/UIPromoPopup.h"

#include "promotions/PromoExtraData.h"
#include "promotions/displays/GolfPromoVisualReferences.h"
#include "promotions/displays/UIPromoGfx.h"
#include "ui/states/AppStateManager.h"

REGISTER(OfferPopup, UIPopup) {
    FIELDS(contentRoot, exitButtonTransform, shield);
    METHODS(Signal_OnCloseRelease, InvokeCloseCallback);
}
REGISTER(UIPromoPopup, OfferPopup) {}

void OfferPopup::SetVisualComponentObject(SceneObject& layout) {
    if (visualComponentObject) visualComponentObject->Destroy();
    visualComponentObject = &layout;
    canBeDismissedOnBgTap = true;
    if (UIPromoGfx* offer = layout.GetInChildren<UIPromoGfx>(true)) {
        offer->RefreshContents();
        offer->SetupAdditionalGfx(HasAdditionalGfx());
        if (offer->GetOffer()) canBeDismissedOnBgTap = PromoExtraData::PopupCanBeDismissedOnTap(offer->GetOffer()->Name());
    }
    layout.SetParent(contentRoot.Get(), Keep::Local);
    RectPlace::Of(layout).SetAnchoredPosition({});
    const auto* places = layout.GetInChildren<GolfPromoVisualReferences>(true);
    SceneObject* corner = places ? places->GetReference("exit_button_container") : nullptr;
    exitButtonTransform->SetParent(corner ? corner : contentRoot.Get(), Keep::Local);
    exitButtonTransform->SetAsLastSibling();
}

void OfferPopup::ApplyPricesRefresh() {
    UIPromoGfx* offer = visualComponentObject ? visualComponentObject->GetInChildren<UIPromoGfx>() : nullptr;
    if (offer) offer->RefreshPrices();
}

void OfferPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    shield->SetActive(true);
    if (visualComponentObject) visualComponentObject->SetActive(true);
    ApplyPricesRefresh();
}

void OfferPopup::InvokeShowEnd() {
    UIPopup::InvokeShowEnd();
    shield->SetActive(false);
}

void OfferPopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    exitButtonTransform->SetParent(contentRoot.Get(), Keep::Local);  // it outlives the layout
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
    AppStateManager::StepBack();
}
