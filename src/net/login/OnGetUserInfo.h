#pragma once

#include <functional>
#include <string>

#include "engine/objects/Event.h"

namespace golf {
struct user_data;
}

/// Profiles of players, the player's own included.
class OnGetUserInfo {
public:
    using Callback = std::function<void(const golf::user_data&)>;

    /// The player's own profile.
    static void SendPlayerInfoRequest();
    /// Another player's. Whoever asks hears it once; never, when the server doesn't know the id.
    static void SendUserInfoRequest(const std::string& userId, Callback callback);

    /// The player's own, after everything that this room keeps of it is up to date.
    static inline Event<const golf::user_data&> OwnProfileReceived;
};
