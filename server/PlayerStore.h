#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "server/Player.h"

struct sqlite3;

/// All players in one SQLite file. Their login tokens are kept only as hashes.
class PlayerStore {
public:
    explicit PlayerStore(const std::string& file);
    ~PlayerStore();
    PlayerStore(const PlayerStore&) = delete;

    std::optional<Player> FindByToken(const std::string& token) const;
    std::optional<Player> FindById(const std::string& id) const;
    /// All players who have a record of this name, by their ids, and what it says: far cheaper than reading whole players.
    std::map<std::string, std::string> FindByRecord(const std::string& name) const;
    /// A further token for a player, new or known.
    void AddToken(const std::string& token, const std::string& id);
    /// All of it or nothing. False, and nothing is written, for a player that could not be read again.
    bool Save(const Player& player);

    /// Unguessable text for a token or an id.
    static std::string RandomText(int bytes);

private:
    sqlite3* database = nullptr;
    std::map<std::string, std::string> written;  // what each player's row holds, so that only changes are written
};
