#pragma once

#include <memory>

/// Keeps the player's touches off for as long as anybody holds one. It goes with its holder, so nobody can forget to give the screen back.
class InputBlock {
public:
    /// Holds nothing.
    InputBlock() = default;
    static InputBlock Hold();
    void Release() { held.reset(); }

private:
    std::shared_ptr<void> held;
};
