#pragma once

#include "server/ServerCore.h"

/// What each session, new or taken up again, needs of a feature. It stands beside the feature's own code; the order of the features is
/// open.
///
/// First comes what a player got or lost while away. It changes what is kept:
///
///     BEFORE_SESSION(lucky_shot) { LuckyShot(server, player).GiveBackUnfinished(); }
///
/// Then what the session's state tells but time changes, such as what is left of a wait. `player` is a copy:
///
///     IN_SESSION_STATE(lucky_shot) { state.lucky_shot_status = LuckyShot(server, player).Status(); }
class SessionPart {
public:
    using Before = void (*)(ServerCore& server, Player& player);
    using Tell = void (*)(ServerCore& server, Player& player, golf::session_state& state);

    static bool Add(Before before);
    static bool Add(Tell tell);

    /// The state of a session that begins now. Who it is and what it takes up again is still missing.
    static golf::session_state Begin(ServerCore& server, Player& player);
};

#define BEFORE_SESSION(part)                                            \
    static void Before_##part(ServerCore& server, Player& player);      \
    static const bool before_##part = SessionPart::Add(&Before_##part); \
    static void Before_##part([[maybe_unused]] ServerCore& server, [[maybe_unused]] Player& player)

#define IN_SESSION_STATE(part)                                                               \
    static void Tell_##part(ServerCore& server, Player& player, golf::session_state& state); \
    static const bool tell_##part = SessionPart::Add(&Tell_##part);                          \
    static void Tell_##part([[maybe_unused]] ServerCore& server, [[maybe_unused]] Player& player, golf::session_state& state)
