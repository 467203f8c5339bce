#pragma once

#include <vector>

#include "net/link/BaseCallbackHandler.h"

// What the match tells the server. The answers go to MatchStart and MatchEnd.

/// This client's course is there.
class OnFieldReady final : public BaseCallbackHandler {
public:
    static void Send();
};

/// Where the player is in the tutorial.
class OnTutorialShown final : public BaseCallbackHandler {
public:
    static void Send(int state, const std::vector<int>& completedStates);
};
