#pragma once

#include "engine/objects/Component.h"

/// Turns in the middle of the screen when an answer takes longer. For whoever holds an InputBlock until it comes:
///
///     const InputBlock untilTheAnswer = InputBlock::Hold();
///     WaitSign::Show();
///
/// It goes with the last block.
class WaitSign final : public Component {
public:
    static void Show();

    void OnDisable() override;
};
