#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "tiers/UITiersScroller.h"
#include "ui/screens/UIObject.h"

/// Where the player chooses the tier of the next match. TierChoice says where it opens.
class UITiersPage final : public UIPage {
public:
    Ref<UITiersScroller> TiersScroller;
    Ref<Sprite> RushSprite, ClassicSprite;
    Ref<ClipPlayer> GameModeAnim;  // on the banner that names the way to play
    Ref<Text> tfModeDescription;
    Ref<ImageView> modeIcon;

    /// Into the queue, or to the shop who can't pay.
    static void OnBtPlayRelease(int tierId);
    void OnBtMainRelease();
    void OnBackButton() override { OnBtMainRelease(); }
    /// The kit's button takes the banner's place.
    void NotifyStarterKitBtnVisibility(bool starterKitBtnVis);

    void PlayShowSound() override;
    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnFrame() override;

private:
    void ShowMode();
    bool IsKitOffered() const;
    void StartBanner();

    bool gameModeEnabled = false;
};
