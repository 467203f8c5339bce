#pragma once

#include "engine/canvas/Text.h"

class GolfPlayer;

/// Tells above a ball where it is and how fast. One for each participant of a match.
class UIDebug3DPlayer final : public Component {
public:
    Ref<Text> text;

    /// Above every ball of the present match that has none yet, or above none.
    static void ShowForAll(bool on);

    void OnWake() override;
    void OnLateFrame() override;

private:
    Ref<GolfPlayer> player;
    double nextText = 0;
};
