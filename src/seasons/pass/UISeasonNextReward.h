#pragma once

#include "engine/canvas/ImageView.h"

class SeasonBundleData;
struct UISeasonItemData;

/// On the home page: what the pass brings for the rank that the player is on.
class UISeasonNextReward final : public Component {
public:
    Ref<SceneObject> rootContainer;
    Ref<ImageView> background, picture;  // the background only behind what players wear

    void Init(const SeasonBundleData* theme);
    void Hide();

private:
    void SetupNextReward(const SeasonBundleData& theme, const UISeasonItemData& prize);
};
