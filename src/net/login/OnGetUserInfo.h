#pragma once

#include <functional>
#include <string>

#include "engine/objects/Event.h"
#include "net/link/BaseCallbackHandler.h"

namespace golf {
struct user_data;
}

/// Profiles of players, the player's own included.
class OnGetUserInfo final : public BaseCallbackHandler {
public:
    using Callback = std::function<void(const golf::user_data&)>;

    OnGetUserInfo();

    /// The player's own profile.
    static void SendPlayerInfoRequest();
    static void SendRequest(const std::string& userId);
    /// Another player's. There is one callback at a time: it gets every such profile until the next one takes its place.
    static void SendUserInfoRequest(const std::string& userId, Callback callback);

    /// The player's own, after everything that this room keeps of it is up to date.
    static inline Event<const golf::user_data&> OwnProfileReceived;

private:
    void Received(const golf::req& message);

    static inline Callback receiveCallback;
};
