#pragma once

#include "core/scene/Manager.h"

/// The back key of the device: it closes the board of news when that is up, else the screen on top gets it.
class GolfBackButton final : public Manager<GolfBackButton> {
public:
    /// Asks the player whether to leave the game.
    static void QuitGame();

    void OnFrame() override;

private:
    static void HandleBackKeyPressed();
};
