#pragma once

#include "core/visual/InputUtils.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "menu/doors/Boxes.h"
#include "rewards/boxes/BoxesManager.h"

/// A timed box in its slot on the home page: locked, unlocking or ready. A tap offers to unlock it, or opens it.
class UIBoxItem final : public Component, public IBoxItem {
public:
    Ref<Text> tfName, tfFooter, tfLocked, tfOldTime, tfTimer, tfCost;
    Ref<ImageView> icon, background;
    Ref<SceneObject> lockedRoot, speedUpRoot, openingRoot, speedUpTimerBackground, tapToUnlock, readyFeedback, unlockedFeedback;
    Ref<ClipPlayer> readyAnim;
    Ref<BoxItemData> boxItemData;

    void Setup(int slot, bool updatingForLanguage) override;
    void UpdateTextOnOpening() override;
    void StopAnimation() override;

    void OnBoxRelease();

private:
    const TimedBox* Box() const;
    void ShowLocked(const TimedBox& box);
    void ColourTimer();
    void ShowReady(bool updatingForLanguage);

    int slot = -1;
    bool feedbackShown = false;  // of the unlocking that runs
};
