#pragma once

#include <functional>

#include "engine/canvas/RectPlace.h"
#include "ui/screens/UIObject.h"

/// Shows the layout of one offer above a page. How it looks is all in the layout.
class OfferPopup : public UIPopup {
public:
    Ref<SceneObject> contentRoot;
    Ref<SceneObject> exitButtonTransform;  // stands where the layout wants it, see GolfPromoVisualReferences
    Ref<SceneObject> shield;               // takes the taps that were meant for something else, while the popup comes

    // Before it is shown
    /// Called when the player wants to leave, and when somebody else has closed the popup.
    void SetCloseCallback(std::function<void()> closed) { closeDisplayCallback = std::move(closed); }
    /// Destroyed once the popup has gone.
    void SetVisualComponentObject(SceneObject& layout);
    void ApplyPricesRefresh();

    /// A tap beside the offer: not every one can be left so.
    void Signal_OnCloseRelease();
    void InvokeCloseCallback();

    void InvokeShowStart() override;
    void InvokeShowEnd() override;
    void InvokeHideEnd() override;
    void OnBackButton() override { InvokeCloseCallback(); }

protected:
    virtual bool HasAdditionalGfx() const { return true; }

private:
    Ref<SceneObject> visualComponentObject;
    NotCloned<std::function<void()>> closeDisplayCallback;
    bool canBeDismissedOnBgTap = true;
};

/// Over the home page or the reward page.
class UIPromoPopup final : public OfferPopup {
public:
    void InvokeShowStart() override;
    void InvokeHideStart() override;
};
