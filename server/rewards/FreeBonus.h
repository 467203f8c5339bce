#pragma once

#include "protocol/Shop.h"
#include "server/Player.h"

class ServerCore;

/// Coins and a small box that come for nothing, every few hours.
class FreeBonus {
public:
    using Type = golf::free_bonus::game_type_enum;

    FreeBonus(ServerCore& server, Player& player) : server(server), player(player) {}

    golf::free_bonus State(Type type) const;
    /// Only what is due; otherwise the answer tells how long it still takes.
    golf::collect_free_bonus_result Collect(Type type);
    /// The gift of the day, for who has played a match before. False when it was given already.
    bool GiveOfDay();

private:
    ServerCore& server;
    Player& player;
};
