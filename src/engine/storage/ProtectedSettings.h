#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

class Settings;

/// Seals texts so that only this device can read them, and nobody can change them unseen.
class SecretBox {
public:
    /// The key lives in this file, which only its owner may read; it is made at the first use.
    explicit SecretBox(const std::string& keyFile);
    ~SecretBox();
    SecretBox(const SecretBox&) = delete;

    /// What is sealed for one purpose opens for no other.
    std::string Seal(std::string_view plain, std::string_view purpose) const;
    std::optional<std::string> Open(std::string_view sealed, std::string_view purpose) const;
    static bool IsSealed(std::string_view text);
    /// False while the key file can't be used: what was sealed with it must be left alone until it can.
    bool IsKept() const { return isKept; }

    /// A text that only this device can know, always the same for one purpose: what other ciphers make their keys from.
    std::string SecretFor(std::string_view purpose) const;

private:
    bool ReadKey(const std::string& keyFile);

    std::array<unsigned char, 32> key;
    bool isKept = true;
};

/// Settings that must not lie readable on the disk: login tokens above all.
/// A value that an earlier version stored in the clear is still read, and sealed the next time it is set.
class ProtectedSettings {
public:
    static ProtectedSettings& Player();
    /// Reads the key anew at the next use. Settings::Reopen() does this too.
    static void Reopen();

    ProtectedSettings(Settings& settings, const std::string& keyFile) : settings(settings), box(keyFile) {}

    /// The fallback also when the value was sealed on another device or has been changed.
    std::string GetText(std::string_view key, std::string_view fallback = {}) const;
    void SetText(std::string_view key, std::string_view value);
    bool Has(std::string_view key) const;
    void Delete(std::string_view key);
    bool IsKept() const { return box.IsKept(); }

private:
    Settings& settings;
    SecretBox box;
};
