#pragma once

/// Tells one running game from the next one in the same process, so that static state doesn't outlive its game.
/// 0 while no game runs. Main thread only.
int WorldNumber();
