#pragma once

#include "debug/packs/UIAssetBundleBaseDebug.h"
#include "engine/canvas/Text.h"

class FeedbackPopupDebug;

/// A pack in the grid. A tap tells its state in words, a second one soon after leads to its line in the list.
class UIAssetBundleSummaryDebug final : public UIAssetBundleBaseDebug {
public:
    static constexpr double DoubleClickDelay = 3;  // seconds

    Ref<ImageView> priority, storing, loading;
    Ref<SceneObject> storingError, loadingError, inRamByDefault;
    Ref<Text> bundleName, counts;
    Ref<FeedbackPopupDebug> feedback;
    Ref<Text> feedbackText;

    void RefreshGfx() override;
    void Signal_OnClick();
    void OnDoubleClick();

private:
    double lastClickTime = -DoubleClickDelay;
};
