#pragma once

#include "engine/objects/Component.h"

/// For those who make effects: the key R shows them all, from their beginning.
class TempFxPlayer final : public Component {
public:
    void OnFrame() override;
};
