#pragma once

#include <functional>
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/ImageView.h"
#include "ui/screens/UIObject.h"

/// The colour that covers everything while the game changes behind it: FadeIn darkens, FadeOut reveals.
/// Runs on real time, so that it goes on while the game's time stands still.
class UIFader final : public UISharedObject {
public:
    Ref<CanvasGroup> fadeGo;
    Ref<ImageView> fadeGoImage;
    std::vector<Ref<ImageView>> subImages;

    /// Seconds for the whole way. A starting value below 0 goes on from the present opacity.
    void FadeIn(float duration = 1, const Color& color = Color::black, float delay = 0, float startingValue = 0);
    void FadeOut(float duration = 1, const Color& color = Color::black, float delay = 0, float startingValue = 1);
    /// Reveals what a cover hides, in a moment.
    void ClearFade();
    /// These two only turn round what the other one did.
    void FadeToBlack(float seconds, float delay = 0);
    void FadeToTransparent(float seconds, float delay = 0);
    /// Black, then the function, then clear again; waits and fades are seconds. Nothing while a cover is up.
    void FadeInAndOut(float wait, float fadeIn, float fadeOut, std::function<void(bool)> function, bool scored);
    void ResetFade();

    float Alpha() const { return fadeGo ? fadeGo->Alpha() : 0; }
    bool IsActive() const { return Alpha() != 0; }

    void OnWake() override;
    void OnLateFrame() override;

private:
    void Fade(float goal, float duration, const Color& color, float delay, float startingValue);
    void ShowOpacity(float opacity);
    Routine InAndOut(float wait, float fadeIn, float fadeOut, std::function<void(bool)> function, bool scored);

    double fadeStartTime = -1, fadeEndTime = -1;  // real time; -1 while none runs
    float fadeStartValue = 0, fadeEndValue = 0, fadeValue = 0;
    bool fadingToBlack = false, fadingToTransparent = false;
};
