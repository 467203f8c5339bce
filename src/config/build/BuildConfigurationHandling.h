#pragma once

#include <memory>
#include <vector>

#include "config/build/BuildConfigurationData.h"

struct ServerData;

/// Where this build finds its servers and files. Set up by the connection manager when it wakes.
class BuildConfigurationHandling {
public:
    using Value = std::unique_ptr<BuildConfigurationData>;

    static inline Value ServerData;              // one choice for each known game server, by its category
    static inline Value ConfigurationData;       // base address of the configuration files
    static inline Value AssetBundlePathData;     // base address of the content packs
    static inline Value AssetBundlePostfixData;  // their folder
    static inline Value LatestFileNameData;      // the file that names the newest configuration
    static inline Value BTLData;                 // for the debug pages
    static inline Value TimestampData;           // for the debug pages

    static void SetupConfigs(const std::vector<struct ServerData>& servers);
    /// The presets of another kind of build, for everything but the clock of the debug pages.
    static void RestorePredefinedDataSet(BuildConfigurationPredefinedSet predefinedSet);
    static void SaveAllPrefs();
};
