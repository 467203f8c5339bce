#pragma once

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// How far a download or the loading of a course has come. Whoever shows it hides it.
class UILoadingScreen final : public UIPopup {
public:
    Ref<Text> loadingNumText;
    Ref<ImageView> loadingBar;
    Ref<SceneObject> loadingBarGo;  // seen once there is any progress

    /// 0..1
    void LoadingUpdate(float value01);
    void LoadingEnd();
    void HideLoading();

    void InvokeShowStart() override;
    void OnBackButton() override {}
    void PlayShowSound() override {}
    void PlayHideSound() override {}

private:
    void ShowProgress(float part);
};
