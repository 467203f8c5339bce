#pragma once

#include <vector>

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Button.h"
#include "luckyshot/UIPrizeLuckyShot.h"
#include "ui/screens/UIObject.h"

/// Over the target between two shots: what can be won, and the button to shoot. Who has no golden shot buys one there, or sees when the
/// next free one comes.
class UILuckyShotInGamePage final : public UIPage {
public:
    std::vector<Ref<UIPrizeLuckyShot>> Prizes;  // the cup's first, then those of the rings
    Ref<Text> tfSeries, tfOwned, AbTestMainText, AbTestRibbonText, tfPrice, tfNextFree;
    Ref<Button> btShot;
    Ref<SceneObject> Badge, EndLabel, AbTestRibbon;
    Ref<SceneObject> NoShotsContent;  // the price on the button
    Ref<ClipPlayer> SpinAnimation;    // turns the card; halfway it can't be seen

    void Signal_OnBtQuitRelease();
    void Signal_OnBtGoldenShotRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void PlayShowSound() override;
    void OnBackButton() override { Signal_OnBtQuitRelease(); }
    void OnStart() override;
    void OnFrame() override;

private:
    void UpdateContent();
    void OnShotsChanged();
    Routine TurnToGolden();

    bool quitting = false, isTurning = false;
    bool waitsForShot = false;  // a golden one that comes is played at once
};
