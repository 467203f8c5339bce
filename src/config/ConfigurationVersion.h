#pragma once

#include <optional>
#include <string_view>

/// Where a load takes its files from.
enum class ConfigurationSource { BuiltIn, Saved, Download };

/// What is known when a load begins.
struct ConfigurationFacts {
    std::optional<int> latest;  // the newest version by the file server; nothing when it gave no sensible answer
    std::optional<int> stored;  // the version of the files used last
    bool filesMissing = false;  // one or more of the saved files
    bool localServer = false;
};

struct ConfigurationDecision {
    ConfigurationSource source;
    int version;  // of the files that are used then

    bool operator==(const ConfigurationDecision&) const = default;
};

/// The version of the files that are built into the game; for servers on one's own machine they always count as the newest.
inline constexpr int DEFAULT_LATEST = 95;
inline constexpr int DEFAULT_LATEST_LOCAL = 1000;

ConfigurationDecision DecideConfiguration(const ConfigurationFacts& facts);

/// What the version file says; nothing when its text is no version.
std::optional<int> ReadVersionFile(std::string_view body);
