#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

/// The packs on this device: in the player's folder, "AssetBundles/<category>/<pack>", each with a record ".cache" beside it that holds its
/// hash and when it was last used. For the main thread.
namespace Corvalen::ZOAssetBundles::ZOAssetBundlesCaching {

std::string GetRootFolderPath();
/// Nothing for a name that no pack may have: it never becomes a path.
std::optional<std::string> GetBundlePath(const std::string& category, const std::string& bundle);
std::optional<std::string> GetCacheFilePath(const std::string& category, const std::string& bundle);
std::optional<std::string> GetManifestFilePath(const std::string& category, const std::string& bundle);

bool BundleExists(const std::string& category, const std::string& bundle);
/// The hash of the pack as it is known by now; nothing is read.
std::optional<std::string> LocalHashIsInRam(const std::string& category, const std::string& bundle);

/// Prepares the folder of a category and reads its records. What is damaged or half written goes away. False when there can't be a folder.
bool Initialize(const std::string& category);
/// Makes the record of a pack that has just come out of the text that came with it.
bool GenerateCacheFileFromManifest(const std::string& category, const std::string& bundle);
void UpdateUnixTimeStamp(const std::string& category, const std::string& bundle);
/// Writes down what was used since the last time.
void OnLostFocus();

/// Deletes a pack with its records. False when something is left.
bool Clear(const std::string& category, const std::string& bundle);
/// Deletes everything, only before the cache was used for the first time: afterwards packs may be open.
bool ClearCache();

uint64_t GetAvailableBytes();
bool HaveEnoughFreeDiskSpace(int64_t neededBytes, uint64_t marginKilobytes);
/// Lets packs go, the one first that wasn't used for longest, until this much fits; none when it wouldn't fit without all of them either.
/// A pack that came in this run stays, and so does every one of which `isInUse` says so.
bool CleanUpEnoughDiskSpace(int64_t bundleBytes, int64_t manifestBytes);
inline std::function<bool(const std::string& category, const std::string& bundle)> isInUse;
inline std::function<void(const std::string& category, const std::string& bundle)> gaveWay;

/// How tests fill the disk. Empty: the real one.
inline std::function<uint64_t()> freeSpaceForTests;
/// As when the game starts.
void Forget();

}  // namespace Corvalen::ZOAssetBundles::ZOAssetBundlesCaching
