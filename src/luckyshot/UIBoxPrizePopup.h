#pragma once

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// A box was won: its name and picture, before it opens.
class UIBoxPrizePopup final : public UIPopup {
public:
    Ref<Text> tfBox;
    Ref<ImageView> BoxSprite;
    void SetupPopup(int boxId, bool isGolden);
    void Signal_OnBtRelease();
    void OnBackButton() override { Signal_OnBtRelease(); }
};
