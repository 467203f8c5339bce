#pragma once

#include "engine/canvas/Effects.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "ui/scrolling/UIScrollableArea.h"

/// The head of the track: which column is free, and which one is that of the pass.
class UISeasonScrollerPassSection final : public UIScrollableArea {
public:
    Ref<ImageView> bg, bgGradient, bgTop, bgRight, freeBg, freeBg2;
    Ref<ImageView> verticalBarExternal, verticalBarInternal, verticalBarAdditiveCustomSprite;
    Ref<Text> tfFree;
    Ref<Shadow> freeLabelShadow;

    void OnCreate(const std::any& data, UISectionScroller& scroller) override;
    bool OnInstantiate(int) override { return true; }
};
