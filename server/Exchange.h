#pragma once

#include "server/Client.h"
#include "server/PracticeServer.h"

/// How the server answers one kind of request. Every exchange is a small file in server/exchanges/:
///
///     EXCHANGE(new_achievements) {
///         golf::req answer;
///         answer.type = golf::req::new_achievement_response;
///         ...
///         client.Send(answer);
///     }
#define EXCHANGE(kind)                                                                                            \
    static void Answer_##kind(PracticeServer& server, Client& client, const golf::req& request);                  \
    [[maybe_unused]] static const bool listed_##kind = PracticeServer::Register(golf::req::kind, &Answer_##kind); \
    static void Answer_##kind([[maybe_unused]] PracticeServer& server, [[maybe_unused]] Client& client,           \
                              [[maybe_unused]] const golf::req& request)
