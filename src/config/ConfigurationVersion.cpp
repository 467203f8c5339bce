#include "config/ConfigurationVersion.h"

#include <algorithm>

#include "engine/data/Numbers.h"

ConfigurationDecision DecideConfiguration(const ConfigurationFacts& facts) {
    using enum ConfigurationSource;
    if (!facts.latest) {
        const int stored = facts.stored.value_or(0);
        return stored < DEFAULT_LATEST || facts.filesMissing ? ConfigurationDecision{BuiltIn, DEFAULT_LATEST}
                                                             : ConfigurationDecision{Saved, stored};
    }
    const int builtIn = facts.localServer ? DEFAULT_LATEST_LOCAL : DEFAULT_LATEST;
    const int stored = facts.localServer ? DEFAULT_LATEST_LOCAL : facts.stored.value_or(DEFAULT_LATEST);
    const int version = std::max(*facts.latest, DEFAULT_LATEST);
    if (version == builtIn) return {BuiltIn, version};
    return {stored < *facts.latest || facts.filesMissing ? Download : Saved, version};
}

std::optional<int> ReadVersionFile(std::string_view body) {
    std::optional<int> version = Numbers::ParseInt(body);
    return version && *version >= 0 ? version : std::nullopt;
}
