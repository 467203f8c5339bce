#pragma once

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// A padlock springs open: of gold for the pass, of silver for a rank. Goes by itself.
class UISeasonUnlockPopup final : public UIPopup {
public:
    Ref<Text> tfDescription;
    Ref<SceneObject> explosion, goldLock, silverLock;
    float durationBase = 2;  // seconds

    /// After it was shown.
    void Setup(bool isSeasonPassUnlock);

    void PlayShowSound() override;
    void PlayHideSound() override {}
    void InvokeShowStart() override;
    void OnFrame() override;

private:
    float duration = 0;  // seconds left
};
