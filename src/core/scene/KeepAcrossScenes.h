#pragma once

#include "engine/objects/Component.h"

/// Lets its object stay when other scenes are loaded.
class KeepAcrossScenes final : public Component {
public:
    void OnWake() override;
};
