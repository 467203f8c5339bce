#include "content/packs/ZOAssetBundlesCaching.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <set>
#include <utility>
#include <vector>

#include "content/packs/Pack.h"
#include "content/packs/PackManifest.h"
#include "engine/data/Log.h"
#include "engine/storage/Files.h"
#include "engine/time/Clocks.h"

namespace Corvalen::ZOAssetBundles::ZOAssetBundlesCaching {

namespace {

constexpr const char* rootFolderName = "AssetBundles";
constexpr std::string_view recordEnding = ".cache", manifestEnding = ".manifest", unfinishedEnding = "_tmp", partOfUnfinished = "_tmp.part";
constexpr uint64_t cleanUpMargin = 1000;  // kilobytes
constexpr size_t mostRecordBytes = 1024;

struct CacheData {
    std::string hashcode;
    uint64_t unixTimestamp = 0;
    bool downloadedInCurrentSession = false;
    bool isWritten = true;  // the file says the same
};

struct PackPlace {
    std::string category, bundle;
    auto operator<=>(const PackPlace&) const = default;
};

std::map<PackPlace, CacheData>& Records() {
    static std::map<PackPlace, CacheData> records;
    return records;
}
bool cacheUsed = false;

CacheData* Find(const std::string& category, const std::string& bundle) {
    const auto found = Records().find({category, bundle});
    return found == Records().end() ? nullptr : &found->second;
}

uint64_t Now() {
    return static_cast<uint64_t>(WallClock::UnixSeconds());
}

std::string ToText(const CacheData& data) {
    return data.hashcode + "\n" + std::to_string(data.unixTimestamp);
}

std::optional<CacheData> ReadRecord(const std::string& path) {
    std::optional<std::string> text = Files::Read(path, mostRecordBytes);
    if (!text) return std::nullopt;
    if (text->ends_with('\n')) text->pop_back();
    const size_t end = text->find('\n');
    if (end == std::string::npos) return std::nullopt;
    CacheData data{text->substr(0, end)};
    const char *from = text->data() + end + 1, *to = text->data() + text->size();
    const auto [rest, fault] = std::from_chars(from, to, data.unixTimestamp);
    if (fault != std::errc() || rest != to || !IsHash(data.hashcode)) return std::nullopt;
    return data;
}

bool MakeRecord(const std::string& category, const std::string& bundle, bool isNew) {
    const std::optional<std::string> manifest = GetManifestFilePath(category, bundle), record = GetCacheFilePath(category, bundle);
    if (!manifest) return false;
    const std::optional<std::string> hash = ZOAssetBundlesManifestUtils::GetBundleHashFromManifestPath(*manifest);
    if (!hash || !IsHash(*hash)) return false;
    CacheData data{*hash, Now(), isNew};
    if (!Files::Write(*record, ToText(data))) return false;
    Files::Delete(*manifest);
    Records().insert_or_assign({category, bundle}, std::move(data));
    return true;
}

bool DeleteFiles(const std::string& category, const std::string& bundle) {
    const std::optional<std::string> path = GetBundlePath(category, bundle);
    if (!path) return false;
    for (const std::string_view ending : {std::string_view(), manifestEnding, recordEnding})
        if (!Files::Delete(*path + std::string(ending))) return false;
    return true;
}

/// Those that may go, the one first that wasn't used for longest.
std::vector<PackPlace> MayGo() {
    std::vector<std::pair<uint64_t, PackPlace>> byAge;
    for (const auto& [place, data] : Records())
        if (!data.downloadedInCurrentSession && !(isInUse && isInUse(place.category, place.bundle)))
            byAge.emplace_back(data.unixTimestamp, place);
    std::ranges::sort(byAge);
    std::vector<PackPlace> places;
    for (auto& [time, place] : byAge) places.push_back(std::move(place));
    return places;
}

std::optional<std::string> PathWith(const std::string& category, const std::string& bundle, std::string_view ending) {
    std::optional<std::string> path = GetBundlePath(category, bundle);
    if (path) *path += ending;
    return path;
}

}  // namespace

std::string GetRootFolderPath() {
    return Files::PlayerFolder() + "/" + rootFolderName;
}

std::optional<std::string> GetBundlePath(const std::string& category, const std::string& bundle) {
    // A category is named by our own data, with capitals: "Android_tiers".
    if (!Pack::IsName(bundle) && bundle != category) return std::nullopt;
    if (category.empty() || category.front() == '.' || category.find_first_of("/\\") != std::string::npos) return std::nullopt;
    return Files::Inside(GetRootFolderPath(), category + "/" + bundle);
}
std::optional<std::string> GetCacheFilePath(const std::string& category, const std::string& bundle) {
    return PathWith(category, bundle, recordEnding);
}
std::optional<std::string> GetManifestFilePath(const std::string& category, const std::string& bundle) {
    return PathWith(category, bundle, manifestEnding);
}

bool BundleExists(const std::string& category, const std::string& bundle) {
    const std::optional<std::string> path = GetBundlePath(category, bundle);
    return path && Files::Exists(*path);
}

std::optional<std::string> LocalHashIsInRam(const std::string& category, const std::string& bundle) {
    cacheUsed = true;
    const CacheData* data = Find(category, bundle);
    return data ? std::optional(data->hashcode) : std::nullopt;
}

bool Initialize(const std::string& category) {
    const std::string folder = GetRootFolderPath() + "/" + category;
    if (!GetBundlePath(category, category) || !Files::CreateFolder(folder)) return false;

    const std::vector<std::string> list = Files::List(folder);
    const std::set<std::string, std::less<>> files(list.begin(), list.end());
    const auto nameOf = [](const std::string& file, std::string_view ending) { return file.substr(0, file.size() - ending.size()); };
    for (const std::string& file : list) {
        if (file.ends_with(unfinishedEnding) || file.find(partOfUnfinished) != std::string::npos) {
            Files::Delete(folder + "/" + file);
        } else if (file.ends_with(manifestEnding)) {
            const std::string bundle = nameOf(file, manifestEnding);
            if (files.contains(bundle + std::string(recordEnding)) || MakeRecord(category, bundle, false)) continue;
            Log::Warning("The record of the content pack {}/{} is damaged: the pack is fetched again.", category, bundle);
            DeleteFiles(category, bundle);
        } else if (file.ends_with(recordEnding)) {
            const std::string bundle = nameOf(file, recordEnding);
            if (std::optional<CacheData> data = ReadRecord(folder + "/" + file)) {
                Records().insert_or_assign({category, bundle}, std::move(*data));
                continue;
            }
            Log::Warning("The record of the content pack {}/{} is damaged: the pack is fetched again.", category, bundle);
            DeleteFiles(category, bundle);
            Records().erase({category, bundle});
        }
    }
    return true;
}

bool GenerateCacheFileFromManifest(const std::string& category, const std::string& bundle) {
    cacheUsed = true;
    return MakeRecord(category, bundle, true);
}

void UpdateUnixTimeStamp(const std::string& category, const std::string& bundle) {
    CacheData* data = Find(category, bundle);
    if (!data || data->unixTimestamp == Now()) return;
    data->unixTimestamp = Now();
    data->isWritten = false;
}

void OnLostFocus() {
    for (auto& [place, data] : Records()) {
        if (data.isWritten) continue;
        cacheUsed = true;
        const std::optional<std::string> path = GetCacheFilePath(place.category, place.bundle);
        if (!path || !Files::Exists(*path)) continue;
        if (!Files::Write(*path, ToText(data))) return;
        data.isWritten = true;
    }
}

bool Clear(const std::string& category, const std::string& bundle) {
    cacheUsed = true;
    if (!DeleteFiles(category, bundle)) return false;
    Records().erase({category, bundle});
    return true;
}

bool ClearCache() {
    if (cacheUsed) return false;
    cacheUsed = true;
    return Files::Delete(GetRootFolderPath());
}

uint64_t GetAvailableBytes() {
    const uint64_t free = freeSpaceForTests ? freeSpaceForTests() : Files::FreeSpace(GetRootFolderPath());
    if (free == 0) Log::Error("DiskUtils.CheckAvailableSpace() is less than 0!\n");
    return free;
}

bool HaveEnoughFreeDiskSpace(int64_t neededBytes, uint64_t marginKilobytes) {
    return neededBytes <= 0 || GetAvailableBytes() >= static_cast<uint64_t>(neededBytes) + marginKilobytes * 1024;
}

bool CleanUpEnoughDiskSpace(int64_t bundleBytes, int64_t manifestBytes) {
    cacheUsed = true;
    const int64_t needed = bundleBytes + manifestBytes;
    const std::vector<PackPlace> leaving = MayGo();
    uint64_t most = 0;
    for (const auto& [category, bundle] : leaving) most += Files::Size(*GetBundlePath(category, bundle));
    if (!HaveEnoughFreeDiskSpace(needed - static_cast<int64_t>(most), cleanUpMargin)) return false;
    for (const auto& [category, bundle] : leaving) {
        if (!DeleteFiles(category, bundle)) return false;
        Log::Info("The content pack {}/{} makes room for another one.", category, bundle);
        Records().erase({category, bundle});
        if (gaveWay) gaveWay(category, bundle);
        if (HaveEnoughFreeDiskSpace(needed, cleanUpMargin)) return true;
    }
    return false;
}

void Forget() {
    Records().clear();
    cacheUsed = false;
    freeSpaceForTests = {};
}

}  // namespace Corvalen::ZOAssetBundles::ZOAssetBundlesCaching
