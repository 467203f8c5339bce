#pragma once

#include <cstdint>
#include <string>

#include "engine/data/Enumeration.h"
#include "engine/objects/Event.h"

enum class Reachability { None, CarrierNetwork, LocalNetwork };
VALUE_NAMES(Reachability, None, CarrierNetwork, LocalNetwork)

/// What is known about the machine and this build. Read from the system at the first question; tests write what they need.
struct DeviceFacts {
    std::string versionName;  // "1.15.0"
    int versionCode = 0;      // grows with every release
    std::string packageId;
    std::string platform;  // "Linux"
    std::string model;     // maker and name of the machine
    std::string system;    // name and version of the operating system
    int systemLevel = 0;   // number of the system's programming interface, 0 where there is none
    std::string processor;
    int processorCount = 1;
    bool is64Bit = true;
    bool isTablet = false;
    bool isDebugBuild = false;
    int systemMemory = 0;       // megabytes
    std::string locale;         // "en-GB"
    std::string language;       // "en"
    std::string country;        // "GB", empty when unknown
    std::string advertisingId;  // empty: the player doesn't want to be recognised
    bool notificationsEnabled = false;
};

/// The machine that the game runs on.
class Device {
public:
    static const DeviceFacts& Facts();
    static void SetFacts(DeviceFacts facts);

    // These change while the game runs.
    /// Bytes that the game has taken.
    static uint64_t UsedMemory();
    /// Without asking any server: does the machine have a way out at all?
    static Reachability Network();

    /// From now on this is the answer; for tests and for playing without a network.
    static void PretendNetwork(Reachability network);
    static void PretendUsedMemory(uint64_t bytes);
    /// Back to the real machine.
    static void Reset();

    /// The system is running out of memory: drop what can be loaded again.
    static Event<>& LowMemory();
};
