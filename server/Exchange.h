#pragma once

#include "protocol/Message.h"
#include "server/Client.h"
#include "server/PracticeServer.h"

/// How the server answers one kind of request. Every exchange is a small file in server/exchanges/:
///
///     EXCHANGE(new_achievements) {
///         client.Send(golf::Message<golf::req::new_achievement_response>({...}));
///     }
#define EXCHANGE(kind)                                                                                            \
    static void Answer_##kind(PracticeServer& server, Client& client, const golf::req& request);                  \
    [[maybe_unused]] static const bool listed_##kind = PracticeServer::Register(golf::req::kind, &Answer_##kind); \
    static void Answer_##kind([[maybe_unused]] PracticeServer& server, [[maybe_unused]] Client& client,           \
                              [[maybe_unused]] const golf::req& request)
