#pragma once

#include <functional>
#include <map>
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
    /// Another player's. Whoever asks for this one hears it once; never, when the server doesn't know the id.
    static void SendUserInfoRequest(const std::string& userId, Callback callback);

    /// The player's own, after everything that this room keeps of it is up to date.
    static inline Event<const golf::user_data&> OwnProfileReceived;

private:
    void Received(const golf::req& message);

    static inline std::multimap<std::string, Callback> waiting;  // by the id that they asked for
};
