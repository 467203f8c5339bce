#pragma once

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// Why it is worth to sign in with the social network, and the button for it.
class UIFacebookInviteLoginPopup final : public UIPopup {
public:
    /// The player tapped the button, or closed it without.
    static inline Event<bool> Answered;
    /// The footer's balloon and this popup come only every few sessions.
    static void CountAsShown();

    Ref<Text> tfTitle, tfSubTitle, tfDescr1, tfLoginFacebookBtnLabel;
    Ref<SceneObject> tfDescr5;
    Ref<SceneObject> prizeRoot;  // for those who haven't got it yet
    Ref<ImageView> descr1CurrencyIcon;

    /// Free coins are for those who have signed in. For the next showing, and the present one.
    void Setup(bool isForFreeCoins);

    void Signal_OnLoginWithFacebookRelease();
    void Signal_OnCloseRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    void WriteTexts();

    bool forFreeCoins = false;
};
