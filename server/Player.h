#pragma once

#include <map>
#include <string>

#include "protocol/Codec.h"
#include "protocol/Request.h"

class Sheets;

/// One player as the server knows it. What the session state tells is kept in the form of a session state, so that an exchange
/// changes balances, products or boxes right where the next session start reads them.
struct Player {
    golf::session_state state;
    std::map<std::string, std::string> records;  // what exchanges remember besides, by a name of their own

    /// Products that are balances.
    static constexpr std::int32_t Coins = 8000, Cash = 8001;

    const std::string& Id() const { return state.user_id; }

    template <typename T>
    T Recall(const std::string& name) const {
        auto found = records.find(name);
        return found == records.end() ? T{} : golf::Decode<T>(found->second).value_or(T{});
    }
    template <typename T>
    void Remember(const std::string& name, const T& record) {
        records[name] = golf::Encode(record);
    }

    std::int32_t Owned(std::int32_t product) const;
    /// Adds to, or takes from, what the player owns of a product; coins and cash are products 8000 and 8001.
    void Give(std::int32_t product, std::int32_t quantity);
    /// What the game is told of such a change, once it has been made.
    golf::user_info_update News(std::int32_t product, std::int32_t change) const;

    /// A new player with the first equipment and the balances of a beginner.
    static Player Create(const std::string& id, const std::string& name, const Sheets& sheets);
};
