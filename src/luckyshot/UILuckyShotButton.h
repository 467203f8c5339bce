#pragma once

#include "engine/canvas/Text.h"
#include "ui/effects/UIPulseEffect.h"

/// On the home page's button: when the next free shot comes, and how many can be taken.
class UILuckyShotButton final : public Component {
public:
    Ref<Text> TimeLeftGoText, BadgeText;
    Ref<SceneObject> Badge;
    Ref<UIPulseEffect> pulse;  // while a shot is free
    void OnFrame() override;

private:
    double lastUpdateTime = -1;
};
