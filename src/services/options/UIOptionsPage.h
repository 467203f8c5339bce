#pragma once

#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "net/login/IdSourceNetwork.h"
#include "ui/screens/UIObject.h"

/// What the player can choose about the game, and who he is to it.
class UIOptionsPage final : public UIPage {
public:
    Ref<ScrollView> scroller;
    Ref<Toggle> audioToggle, musicToggle, automaticCameraToggle, receiveFriendsStatusToggle, sendMyOnlineStatusToggle;
    Ref<SceneObject> appleRow, logoutRow, creditsRow, moreGamesRow, privacyRow, termsRow, oddsRow, targetAdsRow, receiveStatusRow,
        sendStatusRow;
    Ref<Button> btApple, btFacebook, btTargetAdsAllow, btTargetAdsDontAllow;
    Ref<Text> tfUserId, tfVersion;

    void Signal_OnAudioSwitch(bool on);
    void Signal_OnMusicSwitch(bool on);
    void Signal_OnCameraSwitch(bool on);
    void Signal_OnReceiveFriendsStatusSwitch(bool on);
    void Signal_OnSendMyStatusSwitch(bool on);
    void Signal_OnLanguage();
    void Signal_OnApple();
    void Signal_OnFacebook();
    void Signal_OnLogout();
    void Signal_OnMoreGames();
    void Signal_OnPrivacy();
    void Signal_OnTerms();
    void Signal_OnTargetAdsAllow();
    void Signal_OnTargetAdsDontAllow();
    void Signal_OnCredits();
    void Signal_OnBackRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void PlayShowSound() override;

private:
    void Fill();
    void UpdateTargetAds();
    void OnLanguageChanged();
};
