#pragma once

#include <vector>

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "engine/objects/Routine.h"

class UIClubRarityData;

/// Power, accuracy or guideline of a club: up to five points in a row. Those that the next upgrade brings blink.
class UIClubStatBar final : public Component {
public:
    static constexpr int MostPoints = 5;

    Ref<ImageView> slots, background;  // one sprite of five points each
    std::vector<Ref<ImageView>> upgradeSlots;
    Ref<ClipPlayer> upgradeAnimation;
    Ref<Text> tfStatName;

    void Setup(const UIClubRarityData& look, const std::string& statName, int level);
    void ToggleAnimation(bool on, int level, int nextLevel);
    /// The points between these levels come one by one, and stay. `before` is how many have come on other bars: the sound rises with them.
    Routine Gain(int level, int nextLevel, int before);
};
