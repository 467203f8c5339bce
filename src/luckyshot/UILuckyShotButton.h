#pragma once

#include "engine/canvas/Text.h"

/// On the home page's button: when the next free shot comes, and how many can be taken.
class UILuckyShotButton final : public Component {
public:
    Ref<Text> TimeLeftGoText, BadgeText;
    Ref<SceneObject> Badge;
    void OnFrame() override;

private:
    double lastUpdateTime = -1;
};
