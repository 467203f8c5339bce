#pragma once

#include <cstdint>
#include <string>

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"

/// A bar that fills up towards a goal: "3/10". The picture at its start hops and glows while something is added.
class UIMissionBar final : public Component {
public:
    Ref<Slider> sl;
    Ref<Text> descr;
    Ref<ClipPlayer> animLeftImage;
    Ref<SceneObject> animGlowLeftImage;

    /// 0..1
    void SetValue(float value);
    void SetText(const std::string& text);
    void Show(std::uint32_t progress, std::uint32_t total);

    void PlayLeftImageBounce();
    void StartGlowAnimation(float seconds);
    void StopGlow();

private:
    Routine Glow(float seconds);
    RoutineHandle glowing;
};
