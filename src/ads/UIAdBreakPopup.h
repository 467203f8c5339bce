#pragma once

#include "engine/canvas/Canvas.h"
#include "ui/screens/UIObject.h"

/// Announces an ad between two matches, and covers the screen until it is over.
class UIAdBreakPopup final : public UIPopup {
public:
    Ref<CanvasGroup> bg;

    void InvokeShowStart() override;
    void OnBackButton() override {}
    void PlayShowSound() override {}
    void PlayHideSound() override {}
};
