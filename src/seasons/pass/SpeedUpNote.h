#pragma once

#include "engine/canvas/Text.h"

/// The line that the pass makes boxes open faster, on a popup that speaks of the pass. Not there once they do.
class SpeedUpNote final : public Component {
public:
    Ref<Text> text;

    void Show();
};
