#pragma once

#include "engine/canvas/Button.h"
#include "social/profile/UIUserDataContent.h"
#include "social/profile/UIUserDataHeader.h"
#include "ui/screens/UIObject.h"

/// The player's own profile. Guests are invited to sign in here.
class UIUserProfilePage final : public UIPage {
public:
    Ref<UIUserDataHeader> UserDataHeader;
    Ref<UIUserDataContent> UserDataContent;
    Ref<SceneObject> loginRoot, btApple;
    Ref<Text> loginPrizeText;
    Ref<ImageView> loginCurrencyIcon;

    void Signal_OnLoginWithFacebookRelease();
    void Signal_OnLoginWithAppleRelease();
    void Signal_OnAchievementsRelease();
    void Signal_OnBackRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void PlayShowSound() override;

private:
    void Fill();
    void OfferSignIn();
};
