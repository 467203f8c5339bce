#pragma once

#include "net/link/BaseCallbackHandler.h"

namespace golf {
struct quit_game;
}  // namespace golf

/// Participants who leave the match.
class OnQuitGame final : public BaseCallbackHandler {
public:
    OnQuitGame();
    /// The local player leaves.
    static void Send();

private:
    void Receive(const golf::quit_game& left);
};
