/*
 * Answers what the game asks about the machine, from Linux's files, environment and system calls.
 * Facts are read at the first question and then kept; memory and network are looked up anew at
 * each call unless a pretended value is set. SetFacts and the Pretend methods put values in front
 * of the real ones, and Reset drops them all.
 */
#include "engine/device/Device.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <optional>
#include <thread>

#include "engine/data/Numbers.h"

namespace {

constexpr const char* gameVersion = "1.15.0";
constexpr int gameVersionCode = 11500;

std::optional<DeviceFacts> facts;
std::optional<Reachability> pretendedNetwork;
std::optional<uint64_t> pretendedMemory;

/// What stands behind a name in one of the system's text files, which have no size; empty when it isn't there.
std::string LineOf(const std::string& file, std::string_view name) {
    std::ifstream text(file);
    for (std::string line; std::getline(text, line);) {
        // An empty name fits every line, so it gives the first line of the file.
        if (!line.starts_with(name)) continue;
        // PRETTY_NAME="Some System 1" loses the equals sign and both quotes and gives Some System
        // 1.
        size_t start = line.find_first_not_of(" \t:=\"", name.size());
        size_t end = line.find_last_not_of(" \t\"\n");
        return start == std::string::npos ? "" : line.substr(start, end + 1 - start);
    }
    return "";
}

/// "en_GB.UTF-8" in the environment is "en-GB" for everybody else.
std::string ReadLocale() {
    // The first variable that isn't empty decides, in the system's own order of precedence.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        std::string locale = value ? value : "";
        locale = locale.substr(0, locale.find_first_of(".@"));
        if (locale.empty()) continue;
        // C.UTF-8 has been cut to C by now; it names no language, so the default below is used.
        if (locale == "C" || locale == "POSIX") break;
        if (size_t line = locale.find('_'); line != std::string::npos) locale[line] = '-';
        return locale;
    }
    return "en-US";
}

DeviceFacts ReadFacts() {
    DeviceFacts read;
    read.versionName = gameVersion;
    read.versionCode = gameVersionCode;
    read.packageId = "golf.client";
    read.platform = "Linux";
    read.model = LineOf("/sys/devices/virtual/dmi/id/product_name", "");
    if (read.model.empty()) read.model = "PC";
    read.system = LineOf("/etc/os-release", "PRETTY_NAME");
    if (utsname name{}; uname(&name) == 0) {
        if (read.system.empty()) read.system = std::string(name.sysname) + " " + name.release;
        read.processor = name.machine;
    }
    // The name replaces the plain architecture from uname, which stays where cpuinfo has no such
    // line.
    if (std::string processor = LineOf("/proc/cpuinfo", "model name"); !processor.empty()) read.processor = processor;
    // hardware_concurrency gives 0 when it can't tell.
    read.processorCount = std::max(1, static_cast<int>(std::thread::hardware_concurrency()));
    read.is64Bit = sizeof(void*) == 8;
    // Dividing both by 1024 first gives megabytes without a huge product: 4194304 pages of 4096
    // bytes are 4096 * 4 = 16384.
    read.systemMemory = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * (sysconf(_SC_PAGESIZE) / 1024));
    read.locale = ReadLocale();
    // Without a dash the language is the whole text and the country stays empty.
    read.language = read.locale.substr(0, read.locale.find('-'));
    if (size_t line = read.locale.find('-'); line != std::string::npos) read.country = read.locale.substr(line + 1);
    return read;
}

}  // namespace

// The reference points into the kept facts, so ask again after Reset.
const DeviceFacts& Device::Facts() {
    if (!facts) facts = ReadFacts();
    return *facts;
}

void Device::SetFacts(DeviceFacts newFacts) {
    facts = std::move(newFacts);
}

uint64_t Device::UsedMemory() {
    if (pretendedMemory) return *pretendedMemory;
    std::ifstream pages("/proc/self/statm");
    uint64_t all = 0, resident = 0;
    // Both count pages, and the second is what lies in real memory. It stays 0 when the file can't
    // be read.
    pages >> all >> resident;
    return resident * static_cast<uint64_t>(sysconf(_SC_PAGESIZE));
}

Reachability Device::Network() {
    if (pretendedNetwork) return *pretendedNetwork;
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return Reachability::None;
    bool found = false;
    // The first interface that is up, running, not loopback and has an IPv4 or IPv6 address is
    // enough. Some entries have no address at all, hence the null test.
    for (const ifaddrs* each = all; each && !found; each = each->ifa_next)
        found = each->ifa_addr && (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6) &&
                (each->ifa_flags & IFF_UP) && (each->ifa_flags & IFF_RUNNING) && !(each->ifa_flags & IFF_LOOPBACK);
    freeifaddrs(all);
    return found ? Reachability::LocalNetwork : Reachability::None;
}

void Device::PretendNetwork(Reachability network) {
    pretendedNetwork = network;
}
void Device::PretendUsedMemory(uint64_t bytes) {
    pretendedMemory = bytes;
}

void Device::Reset() {
    facts.reset();
    pretendedNetwork.reset();
    pretendedMemory.reset();
}

Event<>& Device::LowMemory() {
    static Event<> lowMemory;
    return lowMemory;
}
