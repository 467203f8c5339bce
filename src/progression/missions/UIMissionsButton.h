#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "menu/MenuElement.h"
#include "menu/UIMissionBar.h"
#include "ui/effects/UIPlayAnimWithFrequence.h"

/// The way to the missions on the home page: how full the big prize is, and what can be claimed.
class UIMissionsButton final : public Component, public MenuElement {
public:
    Ref<ButtonLook> btProgressBG;
    Ref<ImageView> imgChestPrize;
    Ref<UIPlayAnimWithFrequence> animFreq;  // on the box, while something can be claimed
    Ref<SceneObject> goRays, redCircle, padlock;
    Ref<Text> tfMissionsCount, tfLabel, tfUnlock;
    Ref<UIMissionBar> bar;
    Ref<ClipPlayer> animBaloon;  // comes and goes by itself

    void Signal_OnBtMissionsRelease();

    void Setup(MenuMoment) override { SetupMissionsButton(); }
    void SetupMissionsButton();

private:
    static bool IsLocked();
    void SetLook(const char* look, const char* labelKey, bool calls);
};
