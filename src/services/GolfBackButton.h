#pragma once

#include "core/scene/Manager.h"

/// The back key of the device: the screen on top gets it.
class GolfBackButton final : public Manager<GolfBackButton> {
public:
    void OnFrame() override;
};
