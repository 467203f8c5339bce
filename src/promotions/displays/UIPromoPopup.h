#pragma once

#include <functional>

#include "engine/canvas/RectPlace.h"
#include "ui/screens/UIObject.h"

/// Shows the layout of one offer above a page. How it looks is all in the layout.
class OfferPopup : public UIPopup {
public:
    Ref<SceneObject> contentRoot;
    Ref<SceneObject> exitButton;  // stands where the layout has its "exit_button_container"
    Ref<SceneObject> shield;      // takes the taps that were meant for something else, while the popup comes

    /// Before it is shown. The popup destroys the layout once it has gone; `closed` is called when the player wants to leave, and when
    /// somebody else has closed it.
    void SetVisualComponentObject(SceneObject& layout, std::function<void()> closed);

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
