#pragma once

#include <vector>

#include "engine/canvas/Graphic.h"

/// The glow of a card that may turn out premium or vip: it goes back and forth between the two colours for as long as it is shown.
class RandomCardAnim final : public Component {
public:
    std::vector<Ref<Graphic>> premiumObjects, vipObjects;     // take turns to shine
    float waitBeforeChangeColor = 0.1f, timeForFade = 1.35f;  // seconds
    Color premiumColor, vipColor;                             // with the opacity of their full glow

    void ChangeCardGlowColor(const Color& color);
    void ChangeSecondCardGlowColor(const Color& color);
    void SetEffectColor(const Color& color) { ChangeCardGlowColor(color); }
    void SetTwoEffectColor(const Color& first, const Color& second);

    bool IsAnimating() const { return animation.IsRunning(); }
    /// Begins anew in the next frame in which it is shown.
    void StopAnimating() { animation.Stop(); }

    void OnFrame() override;
    void OnDisable() override { StopAnimating(); }

private:
    struct Glow {
        Color premium, vip;
    };

    Routine AnimateRandomCardParticlesWithTwoGlows();
    Routine Fade(Glow glow, bool toVip);
    void Show(const Glow& glow, float vipShare);

    RoutineHandle animation;
};
