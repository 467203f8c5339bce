#pragma once

#include <memory>
#include <string>
#include <string_view>

/// What the game remembers by key: whole numbers, fractions and texts under one key space. For the main thread.
///
/// Reading is a look into memory, cheap enough for every frame. Changes count at once, and the game saves them at the end of each frame:
/// all of them or, after a crash, none of them. Call Save() for what may not even wait for that.
class Settings {
public:
    /// The player's settings: "settings.db" in the player's folder, opened at the first use.
    static Settings& Player();
    /// Saves the player's settings and opens them anew at the next use: for whoever changes the player's folder.
    /// References to them end here.
    static void Reopen();

    explicit Settings(const std::string& path);
    /// Kept nowhere.
    Settings();
    ~Settings();  // saves
    Settings(const Settings&) = delete;

    /// The fallback when there is no such key, or when it holds another kind of value.
    int GetInt(std::string_view key, int fallback = 0) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    std::string GetText(std::string_view key, std::string_view fallback = {}) const;

    void SetInt(std::string_view key, int value);
    void SetFloat(std::string_view key, float value);
    void SetText(std::string_view key, std::string_view value);

    bool Has(std::string_view key) const;
    void Delete(std::string_view key);
    void DeleteAll();

    /// False when the disk refused; the changes then wait for the next call.
    bool Save();
    /// False when the file could not be read or made: then nothing is known of the player, and nothing will be kept.
    bool IsKept() const;

private:
    struct Store;
    std::unique_ptr<Store> store;
};
