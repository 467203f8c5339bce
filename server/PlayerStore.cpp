#include "server/PlayerStore.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <sqlite3.h>

#include <memory>
#include <stdexcept>

namespace {

std::string Hex(const unsigned char* bytes, size_t count) {
    constexpr char digits[] = "0123456789abcdef";
    std::string text;
    for (size_t i = 0; i < count; i++) text += {digits[bytes[i] >> 4], digits[bytes[i] & 15]};
    return text;
}

std::string Hash(const std::string& token) {
    unsigned char hash[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    EVP_Digest(token.data(), token.size(), hash, &size, EVP_sha256(), nullptr);
    return Hex(hash, size);
}

/// One statement with its values, in the order of its question marks.
class Query {
public:
    Query(sqlite3* database, const char* text) : database(database) {
        if (sqlite3_prepare_v2(database, text, -1, &statement, nullptr) != SQLITE_OK) Fail();
    }
    ~Query() { sqlite3_finalize(statement); }
    Query(const Query&) = delete;

    Query& With(const std::string& value) {
        sqlite3_bind_blob(statement, ++bound, value.data(), static_cast<int>(value.size()), SQLITE_TRANSIENT);
        return *this;
    }
    bool Step() {
        int result = sqlite3_step(statement);
        if (result != SQLITE_ROW && result != SQLITE_DONE) Fail();
        return result == SQLITE_ROW;
    }
    std::string Column(int index) {
        auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, index));
        return bytes ? std::string(bytes, static_cast<size_t>(sqlite3_column_bytes(statement, index))) : "";
    }

private:
    [[noreturn]] void Fail() { throw std::runtime_error(std::string("practice server players: ") + sqlite3_errmsg(database)); }

    sqlite3* database;
    sqlite3_stmt* statement = nullptr;
    int bound = 0;
};

}  // namespace

PlayerStore::PlayerStore(const std::string& file) {
    if (sqlite3_open(file.c_str(), &database) != SQLITE_OK) throw std::runtime_error("practice server: can't open " + file);
    constexpr int patience = 5000;  // milliseconds, while another server writes to the same folder
    sqlite3_busy_timeout(database, patience);
    for (const char* text :
         {"PRAGMA journal_mode = WAL", "PRAGMA synchronous = OFF",
          "CREATE TABLE IF NOT EXISTS players (id BLOB PRIMARY KEY, state BLOB) WITHOUT ROWID",
          "CREATE TABLE IF NOT EXISTS tokens (hash BLOB PRIMARY KEY, player BLOB) WITHOUT ROWID",
          "CREATE TABLE IF NOT EXISTS records (player BLOB, name BLOB, value BLOB, PRIMARY KEY (player, name)) WITHOUT ROWID"}) {
        Query(database, text).Step();
    }
}

PlayerStore::~PlayerStore() {
    sqlite3_close(database);
}

std::optional<Player> PlayerStore::FindByToken(const std::string& token) const {
    Query query(database, "SELECT player FROM tokens WHERE hash = ?");
    return query.With(Hash(token)).Step() ? FindById(query.Column(0)) : std::nullopt;
}

std::optional<Player> PlayerStore::FindById(const std::string& id) const {
    Query query(database, "SELECT state FROM players WHERE id = ?");
    if (!query.With(id).Step()) return std::nullopt;
    auto state = golf::Decode<golf::session_state>(query.Column(0));
    if (!state) return std::nullopt;
    Player player{.state = std::move(*state)};
    Query records(database, "SELECT name, value FROM records WHERE player = ?");
    for (records.With(id); records.Step();) player.records[records.Column(0)] = records.Column(1);
    return player;
}

std::map<std::string, std::string> PlayerStore::FindByRecord(const std::string& name) const {
    std::map<std::string, std::string> records;
    Query query(database, "SELECT player, value FROM records WHERE name = ?");
    for (query.With(name); query.Step();) records[query.Column(0)] = query.Column(1);
    return records;
}

void PlayerStore::AddToken(const std::string& token, const std::string& id) {
    Query(database, "INSERT OR REPLACE INTO tokens VALUES (?, ?)").With(Hash(token)).With(id).Step();
}

bool PlayerStore::Save(const Player& player) {
    const std::string state = golf::Encode(player.state);
    std::string all = state;
    for (const auto& [name, value] : player.records) all.append(name).append(1, '\0').append(value);
    std::string& last = written[player.Id()];
    if (all == last) return true;
    if (!golf::Decode<golf::session_state>(state)) return false;

    Query(database, "BEGIN IMMEDIATE").Step();
    try {
        Query(database, "INSERT OR REPLACE INTO players VALUES (?, ?)").With(player.Id()).With(state).Step();
        for (const auto& [name, value] : player.records) {
            Query(database, "INSERT OR REPLACE INTO records VALUES (?, ?, ?)").With(player.Id()).With(name).With(value).Step();
        }
        Query(database, "COMMIT").Step();
    } catch (...) {
        sqlite3_exec(database, "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
    last = std::move(all);
    return true;
}

std::string PlayerStore::RandomText(int bytes) {
    std::string random(static_cast<size_t>(bytes), '\0');
    auto* raw = reinterpret_cast<unsigned char*>(random.data());
    if (RAND_bytes(raw, bytes) != 1) throw std::runtime_error("no random numbers");
    return Hex(raw, random.size());
}
