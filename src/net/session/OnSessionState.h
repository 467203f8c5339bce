#pragma once

#include <string>

#include "engine/objects/Event.h"
#include "net/link/BaseCallbackHandler.h"

namespace golf {
struct req;
struct session_state;
}  // namespace golf

/// What the features do with a new session; the flow above them all knows the order.
class ISessionStart {
public:
    virtual ~ISessionStart() = default;
    virtual void Start(const golf::session_state& state) = 0;
};

/// Opens the session: asks the server for one, and takes the answer in. A session that goes on with a running match only mends the
/// link; any other one starts all features anew.
class OnSessionState final : public BaseCallbackHandler {
public:
    OnSessionState();

    /// Logs in with PlayerData's login data.
    static void CreateSession(bool isReconnection);

    /// After every full session start.
    static inline Event<> OnSessionStateAction;
    /// The player has another identity since the last session, and perhaps another picture.
    static inline bool ShouldRequestUserAvatarAgain = false;
    /// The player of the last full session; empty before the first one.
    static inline std::string previousUserId;

    /// The tokens for the next login, by the player's realm.
    static void UpdateTokens(const golf::session_state& state);

    /// The server sent it before the state that this session began with: what it gives is among the player's things already.
    static bool IsOlderThanSession(const golf::req& message);

private:
    void Received(const golf::req& message);
    /// Brings both sides to the same point after a broken link.
    void Recover(const golf::session_state& state);
    /// What this device told, and the server didn't know yet when it made its state. It goes out again, and holds.
    static void TakeWhatWasTold(golf::session_state& state);
    bool GoesOnWithMatch(const golf::session_state& state) const;

    static inline std::uint32_t stateNumber = 0;
    std::string accountOfRequests;  // user id; what one account asked for must not go out in the session of another
};
