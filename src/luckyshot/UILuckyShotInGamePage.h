#pragma once

#include <vector>

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// One prize of the lucky shot: its picture and amount, and the colour of the ring that wins it.
class UIPrizeLuckyShot final : public Component {
public:
    Ref<Text> PrizeText;
    Ref<ImageView> PrizeIcon, Circle;
    Ref<SceneObject> CheckIcon;

    void Show(const std::string& type, int amount, int icon, bool isGolden, bool isWon, const Color& ring);
    void SetAchieved(bool isWon);
};

/// Over the target between two shots: what can be won, and the button to shoot.
class UILuckyShotInGamePage final : public UIPage {
public:
    std::vector<Ref<UIPrizeLuckyShot>> Prizes;  // the cup's first, then those of the rings
    Ref<Text> tfSeries, tfOwned, tfShoot;
    Ref<Button> btShot;
    Ref<SceneObject> Badge, EndLabel;
    Ref<ClipPlayer> SpinAnimation;  // turns the card; halfway it can't be seen

    void Signal_OnBtQuitRelease();
    void Signal_OnBtGoldenShotRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void PlayShowSound() override;
    void OnBackButton() override { Signal_OnBtQuitRelease(); }
    void OnStart() override;
    void OnFrame() override;

private:
    void SetupPrizes();
    void UpdateContent();
    void OnShotsChanged();
    Routine TurnToGolden();

    bool quitting = false, isTurning = false;
};
