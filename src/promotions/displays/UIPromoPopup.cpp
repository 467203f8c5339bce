#include "promotions/displays/UIPromoPopup.h"

#include "config/handlers/PromotionsConfigurationHandlers.h"
#include "promotions/GolfPromoManager.h"
#include "promotions/displays/UIPromoGfx.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIPromoPopup, UIPopup) {
    Field("contentRoot", &UIPromoPopup::contentRoot);
    Field("exitButton", &UIPromoPopup::exitButton);
    Method("Signal_OnCloseRelease", &UIPromoPopup::Signal_OnCloseRelease);
    Method("InvokeCloseCallback", &UIPromoPopup::InvokeCloseCallback);
}

void UIPromoPopup::SetVisualComponentObject(SceneObject& layout, std::function<void()> closed) {
    if (visualComponentObject) visualComponentObject->Destroy();
    visualComponentObject = &layout;
    closeDisplayCallback = std::move(closed);
    canBeDismissedOnBgTap = true;
    if (UIPromoGfx* offer = layout.GetInChildren<UIPromoGfx>(true)) {
        offer->RefreshContents();
        offer->SetupAdditionalGfx(true);
        if (offer->GetOffer()) canBeDismissedOnBgTap = GolfPromoManager::ExtraDataOf(offer->GetOffer()->Name()).popupCanBeDismissedOnTap;
    }
    layout.SetParent(contentRoot.Get(), Keep::Local);
    RectPlace::Of(layout).SetAnchoredPosition({});
    SceneObject* corner = layout.FindDeep("exit_button_container");
    exitButton->SetParent(corner ? corner : contentRoot.Get(), Keep::Local);
    exitButton->SetAsLastSibling();
}

void UIPromoPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    if (visualComponentObject) {
        visualComponentObject->SetActive(true);
        if (UIPromoGfx* offer = visualComponentObject->GetInChildren<UIPromoGfx>()) offer->RefreshPrices();
    }
    AppStateManager::ChangeMinor("UIPromoPopup");
}

void UIPromoPopup::InvokeHideStart() {
    UIPopup::InvokeHideStart();
    if (AppStateManager* state = AppStateManager::Instance()) state->Back();
}

void UIPromoPopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    exitButton->SetParent(contentRoot.Get(), Keep::Local);  // it outlives the layout
    if (visualComponentObject) visualComponentObject->Destroy();
    visualComponentObject = nullptr;
    InvokeCloseCallback();
}

void UIPromoPopup::InvokeCloseCallback() {
    if (const auto closed = std::exchange(*closeDisplayCallback, {})) closed();
}

void UIPromoPopup::Signal_OnCloseRelease() {
    if (canBeDismissedOnBgTap) InvokeCloseCallback();
}
