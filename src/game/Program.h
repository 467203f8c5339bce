#pragma once

#include <functional>

/// Plays as the command line says, until the player quits; gives what the process ends with. `begun` is called once the game stands.
int RunProgram(int count, char** words, const std::function<void()>& begun = {});
