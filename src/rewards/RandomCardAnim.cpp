#include "rewards/RandomCardAnim.h"

#include "engine/math/Easing.h"
#include "engine/time/Clocks.h"

REGISTER(RandomCardAnim) {
    FIELDS(premiumObjects, vipObjects, waitBeforeChangeColor, timeForFade, premiumColor, vipColor);
}

namespace {
void Colour(const std::vector<Ref<Graphic>>& graphics, const Color& color) {
    for (const Ref<Graphic>& graphic : graphics) graphic->SetColor(color);
}
}  // namespace

void RandomCardAnim::ChangeCardGlowColor(const Color& color) {
    Colour(premiumObjects, color);
}
void RandomCardAnim::ChangeSecondCardGlowColor(const Color& color) {
    Colour(vipObjects, color);
}

void RandomCardAnim::SetTwoEffectColor(const Color& first, const Color& second) {
    ChangeCardGlowColor(first);
    ChangeSecondCardGlowColor(second);
}

void RandomCardAnim::OnFrame() {
    if (!IsAnimating()) animation = Start(AnimateRandomCardParticlesWithTwoGlows());
}

Routine RandomCardAnim::AnimateRandomCardParticlesWithTwoGlows() {
    while (true) {
        const Glow glow{premiumColor, vipColor};
        co_await Fade(glow, true);
        co_await Seconds(waitBeforeChangeColor);
        co_await Fade(glow, false);
        co_await Seconds(waitBeforeChangeColor);
    }
}

/// The vip colour shines on the first set, the premium colour on the second.
void RandomCardAnim::Show(const Glow& glow, float vipShare) {
    SetTwoEffectColor(glow.vip.WithAlpha(glow.vip.a * vipShare), glow.premium.WithAlpha(glow.premium.a * (1 - vipShare)));
}

Routine RandomCardAnim::Fade(Glow glow, bool toVip) {
    for (float time = 0; time < timeForFade; time += FrameTime::Delta()) {
        const float share = Easing::EaseOutCubic(time, 0, 1, timeForFade);
        Show(glow, toVip ? share : 1 - share);
        co_await NextFrame();
    }
    Show(glow, toVip ? 1 : 0);
}
