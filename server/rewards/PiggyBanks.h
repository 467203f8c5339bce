#pragma once

#include <string>

#include "protocol/PiggyBank.h"
#include "protocol/Shop.h"
#include "server/Player.h"

class Client;
class ServerCore;

/// The piggy bank that boxes fill. A full one is bought and claimed; each one after it holds more. The sheet "piggyBanks" says how much,
/// and "piggyPoints" what a kind of box puts in.
class PiggyBanks {
public:
    PiggyBanks(ServerCore& server, Player& player) : server(server), player(player) {}

    bool IsOpen() const;
    golf::piggy Status();
    /// For coins or gems. With real money it is bought like everything else.
    bool IsSoldAs(const std::string& product) const;
    /// For its own price, and only a full one.
    golf::purchase_product_result Buy(const std::string& product);
    /// What was in it, for a bank that was paid.
    golf::claim_piggy_response Claim();
    /// Tells the player of it.
    void Open(Client& client);

    /// After the player has seen what was in the box.
    static void OnBoxOpened(Client& client, int box);

private:
    golf::piggy Make(int row, int level) const;
    void Keep(const golf::piggy& bank) { player.Remember(record, bank); }
    int PointsOf(int box) const;

    static constexpr const char *record = "piggy bank", *filled = "piggy bank filled";
    ServerCore& server;
    Player& player;
};
