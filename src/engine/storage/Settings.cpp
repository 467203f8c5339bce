/*
 * Holds all settings in memory and mirrors them in one SQLite table. Opening a file loads every
 * row into a map, which the getters read without touching the disk. Setters and Delete() alter the
 * map and note the key as changed; Save() then writes the noted keys in one transaction, and keeps
 * the notes if that fails. Without a usable database the same code runs on the map alone.
 */
#include "engine/storage/Settings.h"

#include <sqlite3.h>

#include <filesystem>
#include <map>
#include <set>
#include <variant>

#include "engine/data/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/ProtectedSettings.h"

namespace {

using Value = std::variant<int, float, std::string>;

// SQLite refuses to close a database that still has commands, so each Command must be gone by
// then; here they are locals of Load() and WriteChanges().
struct CloseDatabase {
    void operator()(sqlite3* database) const { sqlite3_close(database); }
};
using Database = std::unique_ptr<sqlite3, CloseDatabase>;

/// One prepared SQL command.
class Command {
public:
    // A failed preparation leaves the statement null, which Run() and Step() report as a failure.
    Command(sqlite3* database, const char* sql) { sqlite3_prepare_v2(database, sql, -1, &statement, nullptr); }
    ~Command() { sqlite3_finalize(statement); }
    Command(const Command&) = delete;

    void Bind(int place, const std::string& text) {
        // SQLITE_TRANSIENT makes SQLite copy the text, so the caller's string may go before the
        // command runs. Places count from 1.
        sqlite3_bind_text(statement, place, text.data(), static_cast<int>(text.size()), SQLITE_TRANSIENT);
    }
    void Bind(int place, int number) { sqlite3_bind_int(statement, place, number); }
    void Bind(int place, float number) { sqlite3_bind_double(statement, place, double{number}); }

    bool Run() {
        bool done = statement && sqlite3_step(statement) == SQLITE_DONE;
        // Makes the command ready to be bound and run again; WriteChanges() uses one command for
        // many keys.
        sqlite3_reset(statement);
        return done;
    }
    int Step() { return statement ? sqlite3_step(statement) : SQLITE_ERROR; }

    std::string Text(int column) const {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
        // The length comes from SQLite, so a text with zero bytes inside is read whole.
        return text ? std::string(text, static_cast<size_t>(sqlite3_column_bytes(statement, column))) : std::string();
    }
    // The column "value" is declared without a type, so each row keeps the kind it was bound with,
    // and this finds that kind again. Nulls and blobs give nothing, and Load() skips them.
    std::optional<Value> ValueAt(int column) const {
        switch (sqlite3_column_type(statement, column)) {
            case SQLITE_INTEGER: return sqlite3_column_int(statement, column);
            case SQLITE_FLOAT: return static_cast<float>(sqlite3_column_double(statement, column));
            case SQLITE_TEXT: return Text(column);
            default: return std::nullopt;
        }
    }

private:
    sqlite3_stmt* statement = nullptr;
};

bool Run(sqlite3* database, const char* sql) {
    return sqlite3_exec(database, sql, nullptr, nullptr, nullptr) == SQLITE_OK;
}

}  // namespace

struct Settings::Store {
    std::map<std::string, Value, std::less<>> values;
    // Keys set or removed since the last save. Which of the two it was shows only at saving, by
    // whether the key is still among the values.
    std::set<std::string, std::less<>> changed;
    bool emptied = false;  // before the changes
    Database database;     // none when the settings are kept nowhere

    bool Open(const std::string& path) {
        sqlite3* opened = nullptr;
        int result = sqlite3_open_v2(path.c_str(), &opened, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
        // SQLite hands out a handle even when opening fails. It has to be closed, and the
        // constructor asks it for the error.
        database.reset(opened);
        if (result != SQLITE_OK) return false;
        // Waits up to two seconds for another connection's lock before giving up.
        sqlite3_busy_timeout(opened, 2000);
        // Writing ahead keeps a save at well under a millisecond; a killed game loses nothing, a power cut at most the last moments.
        return Run(opened, "PRAGMA journal_mode = WAL") && Run(opened, "PRAGMA synchronous = NORMAL") &&
               Run(opened, "CREATE TABLE IF NOT EXISTS settings (key TEXT PRIMARY KEY, value) WITHOUT ROWID") && Load();
    }

    bool Load() {
        Command all(database.get(), "SELECT key, value FROM settings");
        int step;
        while ((step = all.Step()) == SQLITE_ROW)
            if (std::optional<Value> value = all.ValueAt(1)) values.insert_or_assign(all.Text(0), std::move(*value));
        // Any other end is an error. The values read so far are then incomplete, and the
        // constructor throws this store away.
        return step == SQLITE_DONE;
    }

    bool WriteChanges() {
        // The emptying goes first: after DeleteAll() and SetInt("a", 1) the table is cleared, then
        // "a" is written. The other way round "a" would be lost.
        if (emptied && !Run(database.get(), "DELETE FROM settings")) return false;
        Command put(database.get(), "REPLACE INTO settings (key, value) VALUES (?, ?)");
        Command remove(database.get(), "DELETE FROM settings WHERE key = ?");
        for (const std::string& key : changed) {
            auto found = values.find(key);
            Command& command = found == values.end() ? remove : put;
            command.Bind(1, key);
            // The visit picks the Bind() that fits the kind of the value.
            if (found != values.end()) std::visit([&](const auto& value) { put.Bind(2, value); }, found->second);
            if (!command.Run()) return false;
        }
        return true;
    }

    void Set(std::string_view key, Value value) {
        auto found = values.find(key);
        // An equal value costs no write. The kind counts too: a whole 1 and a fraction 1.0 are
        // different values.
        if (found != values.end() && found->second == value) return;
        if (found != values.end())
            found->second = std::move(value);
        else
            values.emplace(key, std::move(value));
        changed.emplace(key);
    }

    template <typename T>
    const T* Get(std::string_view key) const {
        auto found = values.find(key);
        return found == values.end() ? nullptr : std::get_if<T>(&found->second);
    }
};

namespace {

std::unique_ptr<Settings> playerSettings;

/// The file itself is broken, and not the disk full or the folder closed to us.
bool IsDamaged(int fault, const std::string& path) {
    std::error_code ignored;
    // Only what is judged damaged is moved away. After other faults the file stays, as it may open
    // next time.
    if (fault == SQLITE_CORRUPT || fault == SQLITE_NOTADB || std::filesystem::is_directory(path, ignored)) return true;
    return (fault == SQLITE_ERROR || fault == SQLITE_READONLY) && Files::IsWritable(path);  // its head names a format that there isn't
}

}  // namespace

Settings& Settings::Player() {
    if (!playerSettings) playerSettings = std::make_unique<Settings>(Files::PlayerFolder() + "/settings.db");
    return *playerSettings;
}

void Settings::Reopen() {
    // The protected settings refer to the object that the next line destroys, so they go first.
    // That destruction also saves to the old file.
    ProtectedSettings::Reopen();
    playerSettings.reset();
}

Settings::Settings() : store(std::make_unique<Store>()) {}

Settings::Settings(const std::string& path) : Settings() {
    if (size_t slash = path.rfind('/'); slash != std::string::npos) Files::CreateFolder(path.substr(0, slash));
    if (store->Open(path)) return;

    // The fault and its message live in the database handle, so both are read before the new store
    // closes it.
    int fault = sqlite3_errcode(store->database.get());
    Log::Error("Can't read the settings in {}: {}", path, sqlite3_errmsg(store->database.get()));
    store = std::make_unique<Store>();
    if (!IsDamaged(fault, path)) return;
    // Kept aside for whoever wants to look into it; the game goes on with new settings.
    Files::Move(path, path + ".broken");
    // These belong to the file just moved; SQLite would take a leftover "-wal" for part of the new
    // database.
    for (const char* part : {"-wal", "-shm"}) Files::Delete(path + part);
    if (store->Open(path))
        Log::Warning("The game begins with new settings; the old ones are kept as {}.broken", path);
    else
        store = std::make_unique<Store>();
}

bool Settings::IsKept() const {
    return store->database != nullptr;
}

Settings::~Settings() {
    Save();
}

int Settings::GetInt(std::string_view key, int fallback) const {
    const int* value = store->Get<int>(key);
    return value ? *value : fallback;
}

float Settings::GetFloat(std::string_view key, float fallback) const {
    const float* value = store->Get<float>(key);
    return value ? *value : fallback;
}

std::string Settings::GetText(std::string_view key, std::string_view fallback) const {
    const std::string* value = store->Get<std::string>(key);
    return value ? *value : std::string(fallback);
}

void Settings::SetInt(std::string_view key, int value) {
    store->Set(key, value);
}
void Settings::SetFloat(std::string_view key, float value) {
    store->Set(key, value);
}
void Settings::SetText(std::string_view key, std::string_view value) {
    store->Set(key, std::string(value));
}

bool Settings::Has(std::string_view key) const {
    return store->values.contains(key);
}

void Settings::Delete(std::string_view key) {
    auto found = store->values.find(key);
    if (found == store->values.end()) return;
    store->values.erase(found);
    store->changed.emplace(key);
}

// Earlier changes are forgotten because emptying the table covers them; only what is set
// afterwards needs writing.
void Settings::DeleteAll() {
    store->values.clear();
    store->changed.clear();
    store->emptied = true;
}

bool Settings::Save() {
    if (store->changed.empty() && !store->emptied) return true;
    if (sqlite3* database = store->database.get()) {
        // IMMEDIATE takes the write lock at the start, so a busy database shows before anything is
        // written.
        bool saved = Run(database, "BEGIN IMMEDIATE") && store->WriteChanges() && Run(database, "COMMIT");
        if (!saved) {
            // The message is read before the rollback, which would replace it.
            Log::Error("Can't save the settings: {}", sqlite3_errmsg(database));
            Run(database, "ROLLBACK");
            return false;
        }
    }
    // Reached without a database too: the notes are dropped, and the call counts as a success.
    store->changed.clear();
    store->emptied = false;
    return true;
}
