#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Text.h"
#include "menu/MenuElement.h"

/// The way into a rush match. Some players have to reach a level first.
class UIRushButton final : public Component, public MenuElement {
public:
    Ref<SceneObject> lockedGO;  // covers the button until then
    Ref<Text> TfRushButton, TfRushButtonLocked, TfRushButtonSubtitle;
    Ref<ClipPlayer> lockAnim;

    void Setup(MenuMoment moment) override;
    /// A tap on the lock.
    void Signal_OnButtonRelease();
};
