#pragma once

#include <string>

#include "config/build/BuildConfigurationData.h"
#include "engine/data/Enumeration.h"

enum class ServerCategory {
    Staging,
    Tarnwick,
    Development,
    Local,
    Ollaver,
    Fennimar,
    Live,
    Drossel,
    Test,
    Local2,
    Kelvaro,
    Mubrey,
    Custom
};
VALUE_NAMES(ServerCategory, Staging, Tarnwick, Development, Local, Ollaver, Fennimar, Live, Drossel, Test, Local2, Kelvaro, Mubrey, Custom)

/// A game server that the client knows.
struct ServerData {
    ServerCategory Category = ServerCategory::Live;
    BuildConfigurationPredefinedSet DefaultForSet1 = BuildConfigurationPredefinedSet::NONE,
                                    DefaultForSet2 = BuildConfigurationPredefinedSet::NONE,
                                    DefaultForSet3 = BuildConfigurationPredefinedSet::NONE;
    std::string DisplayName;
    std::string Id;
    std::string Url;  // its host name
    int ServerPort = 0;
    int LocalPort = 0;  // of its web server, where that isn't the usual one

    /// On one's own machine: its configuration is always the one that was built with the game.
    bool IsLocal() const { return Category == ServerCategory::Local || Category == ServerCategory::Local2; }

    /// The server in use. The connection manager chooses it before anything else of the game starts.
    static const ServerData& Current() { return current; }
    static void SetCurrent(ServerData server) { current = std::move(server); }

private:
    static ServerData current;
};

inline ServerData ServerData::current;
