#pragma once

#include "engine/data/Enumeration.h"

// What a category of content packs can be told about its ways. Scenes may set these records, too.
namespace Corvalen::ZOAssetBundles {

/// When packs that nobody wants any more leave memory.
enum class UnloadingCriteria { Always, IfExceedMemoryBudget, OnDemand, Never };
VALUE_NAMES(UnloadingCriteria, Always, IfExceedMemoryBudget, OnDemand, Never)

struct RAMHandlingCriteria {
    UnloadingCriteria unloadingCriteria = UnloadingCriteria::Always;
    int memoryBudget = 0;  // mebibytes of the whole game
};

struct DefaultBehaviours {
    bool autoDownload = false, autoLoad = false;  // every pack that is declared is wanted on the disk, or in memory
    RAMHandlingCriteria ramHandlingCriteria;
};

/// As long as both last, a server that doesn't tell what it has is asked again without a word.
struct SetupWebOperationCriteria {
    int maxAttempts = 3;
    float timeoutInSeconds = 5;  // real time since the category began
};

/// Makes this machine as slow as a phone. Seconds.
struct TestEmulationParameters {
    bool enableTestEmulation = false;
    float networkDelayPerPackage = 0, diskDelayPerBundle = 0;

    float NetworkDelay() const { return enableTestEmulation ? networkDelayPerPackage : 0; }
    float DiskDelay() const { return enableTestEmulation ? diskDelayPerBundle : 0; }
};

}  // namespace Corvalen::ZOAssetBundles
