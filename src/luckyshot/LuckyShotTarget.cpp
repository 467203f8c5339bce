#include "luckyshot/LuckyShotTarget.h"

#include <algorithm>
#include <utility>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/LuckyShotConfigHandler.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clocks.h"
#include "gameplay/aim/FlatPen.h"
#include "ui/GameSounds.h"

REGISTER(LuckyShotTarget, FlatRenderer) {
    FIELDS(animationDelayAdditive, animateRingHidingTime);
}

void LuckyShotTarget::Init(const Vector3& cup) {
    center = cup;
    rings.clear();
    for (int disc = 0;; ++disc) {
        const auto* row = ConfigurationHandlers::Current().LuckyShotConfigs->GetGoldenShotDiscConfig(disc);
        if (!row) break;
        rings.push_back({disc + 1, row->DiscInnerRadius, row->DiscOuterRadius, 0, row->AdditionalOuterRadius, row->DiscColor, 0});
    }
}

LuckyShotTarget::LuckyShotTargetArea* LuckyShotTarget::Find(int index) {
    auto found = std::ranges::find(rings, index, &LuckyShotTargetArea::index);
    return found != rings.end() ? &*found : nullptr;
}

void LuckyShotTarget::Animate(float seconds, std::vector<int> alreadyWon) {
    float edge = rings.empty() ? 0 : rings.front().inner;
    std::erase_if(rings, [&](const LuckyShotTargetArea& ring) {
        const auto index = static_cast<size_t>(ring.index);
        return index < alreadyWon.size() && alreadyWon[index] == 1;
    });
    for (LuckyShotTargetArea& ring : rings) ring.inner = std::exchange(edge, ring.outer);  // what is left has no gaps
    const float each = seconds / static_cast<float>(std::max<size_t>(1, rings.size()));
    float delay = 0;
    for (size_t i = rings.size(); i-- > 0; delay += animationDelayAdditive) Start(AnimateRingGeneration(rings[i].index, delay, each));
}

Routine LuckyShotTarget::AnimateRingGeneration(int index, float delay, float seconds) {
    co_await Seconds(delay);
    GameSounds::Play("lucky_circles");
    for (float passed = 0; passed < seconds; passed += FrameTime::Delta()) {
        LuckyShotTargetArea* ring = Find(index);
        if (!ring) co_return;
        const float left = 1 - passed / seconds;
        ring->shown = Scalar::Lerp(ring->inner, ring->outer, 1 - left * left);
        co_await NextFrame();
    }
    if (LuckyShotTargetArea* ring = Find(index)) ring->shown = ring->outer;
}

void LuckyShotTarget::RemoveAreaAnimated(int index) {
    Start(AnimateRingHiding(index));
}

Routine LuckyShotTarget::AnimateRingHiding(int index) {
    GameSounds::Play("lucky_circle_vanishes");
    for (float passed = 0; passed < animateRingHidingTime; passed += FrameTime::Delta()) {
        LuckyShotTargetArea* ring = Find(index);
        if (!ring) co_return;
        ring->shown = Scalar::Lerp(ring->outer, ring->inner, passed / animateRingHidingTime);
        if (ring != &rings.back()) ring[1].inner = ring->shown;
        co_await NextFrame();
    }
    LuckyShotTargetArea* ring = Find(index);
    if (!ring) co_return;
    if (ring != &rings.back()) ring[1].inner = ring->inner;
    std::erase_if(rings, [&](const LuckyShotTargetArea& each) { return each.index == index; });
}

void LuckyShotTarget::Play(int index) {
    if (LuckyShotTargetArea* ring = Find(index)) ring->flash = 1;
}

void LuckyShotTarget::PlayPremiumEffects() {
    isGolden = true;
    for (LuckyShotTargetArea& ring : rings) ring.flash = 1;
}

int LuckyShotTarget::GetTargetArea(float distance) const {
    for (const LuckyShotTargetArea& ring : rings) {
        const bool isInnermost = &ring == &rings.front();  // covers the cup, whatever was inside it
        if ((isInnermost || distance > ring.inner) && distance < ring.outer + ring.extra) return ring.index;
    }
    return 0;
}

void LuckyShotTarget::OnFrame() {
    glow = Scalar::Repeat(glow + FrameTime::Delta() * 0.5f, 1);
    for (LuckyShotTargetArea& ring : rings) ring.flash = std::max(0.0f, ring.flash - FrameTime::Delta() / 3);
}

void LuckyShotTarget::Build(const Camera&) {
    constexpr float aboveGrass = 0.03f, softness = 0.02f, edge = 0.035f;
    FlatPen pen(vertices, indices, {center + Vector3::up * aboveGrass, Vector3::right, Vector3::forward, softness});
    for (const LuckyShotTargetArea& ring : rings) {
        if (ring.shown <= ring.inner) continue;
        const float middle = (ring.inner + ring.shown) / 2, half = (ring.shown - ring.inner) / 2;
        const Color lit = Color::Lerp(ring.color, Color::white, ring.flash * 0.7f);
        pen.Arc({}, middle, std::max(0.0f, half - edge), lit.WithAlpha(0.85f + 0.15f * ring.flash));
        pen.Arc({}, ring.shown - edge, edge, isGolden ? Color(1, 0.87f, 0.35f, 1) : Color::white);
        // A wave of light that runs outwards over it
        const float wave = Scalar::Lerp(ring.inner, ring.shown, glow);
        pen.Arc({}, wave, 0.05f, Color::white.WithAlpha(0.45f * std::sin(glow * Scalar::pi)));
    }
    for (const LuckyShotTargetArea& ring : rings)
        if (ring.flash > 0) AddLight(ring);
}

void LuckyShotTarget::AddLight(const LuckyShotTargetArea& ring) {
    constexpr int corners = 48;
    constexpr float height = 2.2f;
    const Color color = Color::Lerp(ring.color, Color::white, 0.4f);
    const float strength = std::sin(ring.flash * Scalar::pi);
    const auto first = static_cast<uint32_t>(vertices.size());
    for (uint32_t i = 0; i <= corners; ++i) {
        const float angle = 2 * Scalar::pi * static_cast<float>(i) / corners;
        const Vector3 foot = center + Vector3(std::sin(angle), 0, std::cos(angle)) * ring.shown;
        vertices.push_back({foot, {0.5f, 0.5f}, ToColor32(color.WithAlpha(0.6f * strength))});
        vertices.push_back({foot + Vector3::up * (height * strength), {0.5f, 0.5f}, ToColor32(color.WithAlpha(0))});
        const uint32_t row = first + 2 * i;
        if (i > 0) indices.insert(indices.end(), {row - 2, row - 1, row, row, row - 1, row + 1});
    }
}
