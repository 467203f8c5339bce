#pragma once

#include "protocol/LuckyShot.h"
#include "server/Player.h"

class ServerCore;

/// One free shot a day. It opens a series of golden ones, which cost and bring each prize once.
class LuckyShot {
public:
    LuckyShot(ServerCore& server, Player& player) : server(server), player(player) {}

    /// What may be played now.
    golf::lucky_shot Status() const;
    /// The same, for a player who is about to play: it holds for the next shot, whatever the day brings meanwhile.
    golf::lucky_shot Agree();
    /// The ball is on its way: from now on a result may come.
    void Strike();
    golf::minigame_response Finish(const golf::minigame_result& result);
    /// The game was closed, or its link lost, between the shot and its result.
    void GiveBackUnfinished();

private:
    bool IsFreeShotDue() const;

    ServerCore& server;
    Player& player;
};
