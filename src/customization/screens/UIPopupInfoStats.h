#pragma once

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// What power, accuracy and guideline of a club mean.
class UIPopupInfoStats final : public UIPopup {
public:
    Ref<Text> PowerTitle, PowerDesc, AccuracyTitle, AccuracyDesc, GuidelineTitle, GuidelineDesc, footer;

    void InvokeShowStart() override;
    void Signal_OnCloseRelease();
};
