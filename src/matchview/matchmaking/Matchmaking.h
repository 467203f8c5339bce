#pragma once

#include <string>

#include "net/link/BaseCallbackHandler.h"

namespace golf {
struct enter_game_queue_result;
struct req;
}  // namespace golf

/// The way into a match, for the tier page, the reward page and the tutorial.
class OnEnterGameQueue final : public BaseCallbackHandler {
public:
    OnEnterGameQueue();
    /// With the player's name, level and equipment. The caller shows UIMatchmaking.
    static void Send(int tierId);

private:
    void Received(const golf::enter_game_queue_result& answer);
};

class OnLeaveGameQueue final : public BaseCallbackHandler {
public:
    OnLeaveGameQueue();
    static void Send();

private:
    void Received(const golf::req& message);
};

/// A match with one other player, whom the server asks.
class OnRequestMatch final : public BaseCallbackHandler {
public:
    OnRequestMatch();
    static void Send(const std::string& opponentId, int tierId);

private:
    void Declined(const golf::req& message);
};

/// What the tier page is told by those who open it.
namespace TierChoice {
inline int ForceToTierId = 0;   // where it opens; 0 for the last one
inline bool isRematch = false;  // the player comes from the reward page
}  // namespace TierChoice
