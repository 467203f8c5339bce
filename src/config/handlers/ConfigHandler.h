#pragma once

/// Reads the sheets of one feature and keeps them as typed records. Made anew for every configuration, never refreshed.
/// Its records stay where they are while it lives, which is several loads longer than it is in use: a screen may keep one it shows.
class ConfigHandler {
public:
    ConfigHandler() = default;
    ConfigHandler(const ConfigHandler&) = delete;
    virtual ~ConfigHandler() = default;

    /// Runs once, right after the handler was made. Handlers that were built before it can be read through
    /// ConfigurationHandlers::Current().
    virtual void OnConfigFileProcessed() {}
};
