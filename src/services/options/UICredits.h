#pragma once

#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// Who made the game.
class UICredits final : public UIPopup {
public:
    Ref<ScrollView> scroller;
    Ref<Text> tfCredits;

    void InvokeShowStart() override;
};
