#include "content/older/AssetBundleManager.h"

#include <algorithm>

#include "content/packs/Pack.h"
#include "content/packs/PackFiles.h"
#include "content/packs/PackManifest.h"
#include "core/platform/DeviceUtils.h"
#include "engine/data/Log.h"
#include "engine/data/Numbers.h"
#include "engine/data/Utf8.h"
#include "engine/objects/TypeInfo.h"
#include "engine/storage/Files.h"
#include "engine/storage/GameFiles.h"
#include "engine/storage/Settings.h"

using AssetBundles::AssetBundleManager;
using Corvalen::ZOAssetBundles::CategoryManifest;
using Corvalen::ZOAssetBundles::Pack;
namespace ZODownloader = Corvalen::ZODownloader;

REGISTER(AssetBundleManager) {
    FIELDS(BaseDownloadingURL, ActiveVariants, CacheManifestsLocally);
}

namespace AssetBundles {

namespace {

constexpr const char *cacheFolder = "OlderAssetBundles", *kBytesDownloadedKey = "__bld", *unfinished = "_tmp";

std::vector<std::string> AllDependencies(const CategoryManifest& manifest, const std::string& bundle) {
    std::vector<std::string> all = {bundle};
    for (size_t i = 0; i < all.size(); ++i)
        if (const CategoryManifest::Entry* entry = manifest.Find(all[i]))
            for (const std::string& needed : entry->dependencies)
                if (std::ranges::find(all, needed) == all.end()) all.push_back(needed);
    all.erase(all.begin());
    return all;
}

}  // namespace

void AssetBundleManager::OnWake() {
    Manager::OnWake();
    CacheManifestsLocally |= GameFiles::Read("AssetBundleCacheManifest.txt") == "1";
    bytesDownloaded = Numbers::ParseWhole(Settings::Player().GetText(kBytesDownloadedKey)).value_or(0);
}

void AssetBundleManager::OnPause(bool paused) {
    if (!paused) return;
    bytesDownloaded += std::exchange(bytesDownloadedSession, 0);
    Settings::Player().SetText(kBytesDownloadedKey, std::to_string(bytesDownloaded));
}

void AssetBundleManager::SetSourceAssetBundleURL(const std::string& absolutePath) {
    BaseDownloadingURL = absolutePath + std::string(AssetBundleUtility::GetPlatformName()) + "/";
}

void AssetBundleManager::SetDevelopmentAssetBundleServer() {
    const std::optional<std::string> address = GameFiles::Read("AssetBundleServerURL.txt");
    if (address && !Utf8::Trimmed(*address).empty()) SetSourceAssetBundleURL(std::string(Utf8::Trimmed(*address)));
}
void AssetBundleManager::SetSourceAssetBundleDirectory(const std::string& relativePath) {
    BaseDownloadingURL = "file://" + Files::GameFolder() + "/" + relativePath;
}

std::string AssetBundleManager::GetManifestLocalFileName(const std::string& manifest) const {
    const std::optional<std::string> other = overrideManifestLocalFileName ? overrideManifestLocalFileName(manifest) : std::nullopt;
    return other ? *other : Files::PlayerFolder() + "/" + manifest + ".bytes";
}

std::string AssetBundleManager::GetAssetBundleDownloadingURL(const std::string& manifest, const std::string& bundle) const {
    const std::optional<std::string> other = overrideDownloadingURL ? overrideDownloadingURL(manifest, bundle) : std::nullopt;
    return other ? *other : BaseDownloadingURL + manifest + "/" + bundle;
}

// Manifests

AssetBundleManager::Operation AssetBundleManager::Initialize(const std::string& manifest) {
    AbortAllAssetBundleDownload(manifest);
    BeginLoading(manifest, manifest);
    return bundles[{manifest, manifest}].downloadOp;
}

AssetBundleManager::Operation AssetBundleManager::InitializeOffline(const std::string& manifest) {
    if (!CacheManifestsLocally || !Files::Exists(GetManifestLocalFileName(manifest))) return nullptr;
    AbortAllAssetBundleDownload(manifest);
    BeginLoading(manifest, manifest, true);
    return bundles[{manifest, manifest}].downloadOp;
}

void AssetBundleManager::SetAssetBundleManifest(const std::string& name, Manifest manifest) {
    if (manifest)
        manifests.insert_or_assign(name, std::move(manifest));
    else
        manifests.erase(name);
}

bool AssetBundleManager::BundleBelongsToManifest(const std::string& manifest, const std::string& bundle) const {
    const auto found = manifests.find(manifest);
    return found != manifests.end() && found->second->Find(bundle);
}

std::string AssetBundleManager::RemapVariantName(const std::string& manifest, const std::string& bundle) const {
    const auto found = manifests.find(manifest);
    if (found == manifests.end()) return bundle;
    const std::string base = bundle.substr(0, bundle.find('.')) + ".";
    std::string best = bundle;
    std::ptrdiff_t bestFit = std::numeric_limits<std::ptrdiff_t>::max();
    for (const auto& [name, entry] : found->second->packs) {
        if (!name.starts_with(base)) continue;
        const std::ptrdiff_t fit = std::ranges::find(ActiveVariants, name.substr(base.size())) - ActiveVariants.begin();
        if (fit < bestFit) {
            best = name;
            bestFit = fit;
        }
    }
    return best;
}

// Packs

void AssetBundleManager::LoadAssetBundle(const std::string& manifest, const std::string& bundle) {
    const auto known = manifests.find(manifest);
    if (known == manifests.end() || !BeginLoading(manifest, bundle)) return;
    std::vector<std::string> needed = AllDependencies(*known->second, bundle);
    for (std::string& name : needed) name = RemapVariantName(manifest, name);
    for (const std::string& name : needed) {
        BeginLoading(manifest, name);
        ++bundles[{manifest, name}].refCount;
    }
    // An attempt that failed holds some, too.
    for (const std::string& name : std::exchange(bundles[{manifest, bundle}].dependencies, needed)) --bundles[{manifest, name}].refCount;
}

AssetBundleManager::Operation AssetBundleManager::PreLoadAssetBundle(const std::string& manifest, const std::string& bundle) {
    const std::string name = RemapVariantName(manifest, bundle);
    if (!BundleBelongsToManifest(manifest, name)) return nullptr;
    LoadAssetBundle(manifest, name);
    const BundleData& data = bundles[{manifest, name}];
    if (data.downloadOp) return data.downloadOp;
    const Operation finished = std::make_shared<AssetBundleDownloadOperation>();
    finished->assetBundleName = name;
    finished->assetBundle = data.assetBundle;
    finished->done = true;
    return finished;
}

bool AssetBundleManager::BeginLoading(const std::string& manifest, const std::string& bundle, bool isOffline) {
    BundleData& data = bundles[{manifest, bundle}];
    const bool isManifest = manifest == bundle;
    if (!isManifest && (data.assetBundle || data.downloadOp)) return false;
    data.errors.clear();
    data.downloadOp = std::make_shared<AssetBundleDownloadOperation>();
    data.downloadOp->manifestName = manifest;
    data.downloadOp->assetBundleName = bundle;
    data.downloadOp->url = GetAssetBundleDownloadingURL(manifest, bundle);
    Start(isManifest ? LoadManifest(data.downloadOp, isOffline) : LoadPack(data.downloadOp, CachedFile(manifest, bundle)));
    return true;
}

Routine AssetBundleManager::LoadManifest(Operation operation, bool isOffline) {
    const std::string kept = GetManifestLocalFileName(operation->manifestName), fresh = kept + unfinished;
    if (!isOffline) {
        Routine fetch = Fetch(operation, fresh);
        co_await fetch;
    }
    if (operation->error.empty()) {
        Routine open = Open(operation, isOffline ? kept : fresh);
        co_await open;
    }
    const Manifest manifest = operation->assetBundle ? CategoryManifest::Read(*operation->assetBundle) : nullptr;
    if (!manifest && operation->error.empty()) operation->error = operation->assetBundleName + " holds no manifest.";
    if (manifest && !isOffline && CacheManifestsLocally) {
        const bool isFirst = !Files::Exists(kept), hasChanged = isFirst || Files::Read(kept) != Files::Read(fresh);
        Files::Move(fresh, kept);
        if (hasChanged) OnManifestChanged.Raise(operation->manifestName, isFirst);
    }
    Files::Delete(fresh);
    if (!operation->aborted) SetAssetBundleManifest(operation->manifestName, manifest);
    Finish(*operation);
}

Routine AssetBundleManager::LoadPack(Operation operation, std::string file) {
    if (file.empty()) {
        co_await NextFrame();
        operation->error = "the manifest has no such pack";
    } else if (!Files::Exists(file)) {
        Routine fetch = Fetch(operation, file);
        co_await fetch;
    }
    if (operation->error.empty()) {
        Routine open = Open(operation, file);
        co_await open;
        // The file is named after what must be in it.
        if (operation->assetBundle && !file.ends_with("/" + operation->assetBundle->Hash())) operation->assetBundle = nullptr;
        if (!operation->assetBundle) {
            operation->error = operation->assetBundleName + " is not a valid asset bundle.";
            Files::Delete(file);
        }
    }
    Finish(*operation);
}

Routine AssetBundleManager::Fetch(Operation operation, std::string file) {
    const ZODownloader::Ended ended = [operation](std::optional<ZODownloader::ErrorReason> reason) {
        if (reason) operation->error = "reason " + std::to_string(static_cast<int>(*reason));
    };
    Routine download = ZODownloader::WaitForDownloadedFile(file, operation->url, ended, {}, operation, 1);
    co_await download;
    if (operation->error.empty()) bytesDownloadedSession += static_cast<int64_t>(Files::Size(file));
}

Routine AssetBundleManager::Open(Operation operation, std::string file) {
    std::future<Bundle> opening = Pack::OpenAside(std::move(file));
    do co_await NextFrame();
    while (opening.wait_for(std::chrono::seconds(0)) != std::future_status::ready);
    operation->assetBundle = opening.get();
}

void AssetBundleManager::Finish(AssetBundleDownloadOperation& operation) {
    operation.done = true;
    operation.progress = 1;
    BundleData& data = bundles[{operation.manifestName, operation.assetBundleName}];
    if (data.downloadOp.get() != &operation) return;  // it was aborted
    data.downloadOp = nullptr;
    if (operation.error.empty())
        data.assetBundle = operation.assetBundle;
    else
        data.errors = "Failed downloading bundle " + operation.assetBundleName + " from " + operation.url + ": " + operation.error;
}

void AssetBundleManager::UnloadAssetBundle(const std::string& manifest, const std::string& bundle) {
    const auto found = bundles.find({manifest, RemapVariantName(manifest, bundle)});
    if (found == bundles.end()) return;
    Release(found->first);
    for (const std::string& needed : std::exchange(found->second.dependencies, {})) {
        --bundles[{manifest, needed}].refCount;
        Release({manifest, needed});
    }
}

void AssetBundleManager::Release(const Key& key) {
    BundleData& data = bundles[key];
    if (data.refCount > 0 || !data.assetBundle) return;
    PackFiles::Remove(key.first + "/" + key.second);
    data.assets = nullptr;
    data.assetBundle = nullptr;
}

Bundle AssetBundleManager::GetLoadedAssetBundle(const std::string& manifest, const std::string& bundle, std::string* error) const {
    const auto found = bundles.find({manifest, bundle});
    if (found == bundles.end()) return nullptr;
    const BundleData& data = found->second;
    if (error) *error = data.errors;
    const auto isThere = [&](const std::string& needed) {
        const auto other = bundles.find({manifest, needed});
        if (error && error->empty() && other != bundles.end()) *error = other->second.errors;
        return other != bundles.end() && other->second.assetBundle;
    };
    return data.errors.empty() && std::ranges::all_of(data.dependencies, isThere) ? data.assetBundle : nullptr;
}

bool AssetBundleManager::IsAssetBundleDownloading(const std::string& manifest, const std::string& bundle) const {
    const auto found = bundles.find({manifest, bundle});
    return found != bundles.end() && found->second.downloadOp;
}
float AssetBundleManager::GetAssetBundleProgress(const std::string& manifest, const std::string& bundle) const {
    const auto found = bundles.find({manifest, bundle});
    if (found == bundles.end()) return 0;
    return found->second.downloadOp ? found->second.downloadOp->progress : 1;
}

void AssetBundleManager::AbortAssetBundleDownload(const std::string& manifest, const std::string& bundle) {
    const auto found = bundles.find({manifest, bundle});
    if (found == bundles.end() || !found->second.downloadOp) return;
    const Operation operation = std::exchange(found->second.downloadOp, nullptr);
    operation->aborted = true;
    found->second.errors = "Aborted download of bundle " + bundle + " from " + operation->url;
}
void AssetBundleManager::AbortAllAssetBundleDownload(const std::string& manifest) {
    for (const auto& [key, data] : bundles)
        if (key.first == manifest) AbortAssetBundleDownload(manifest, key.second);
}

Routine AssetBundleManager::WaitForAssets(std::string manifest, std::string bundle, std::function<void(const PackAssets*)> onLoaded) {
    LoadAssetBundle(manifest, bundle);
    std::string error;
    while (IsInitialized(manifest) && !GetLoadedAssetBundle(manifest, bundle, &error) && error.empty()) co_await NextFrame();
    const Bundle pack = GetLoadedAssetBundle(manifest, bundle);
    std::shared_ptr<PackAssets>& assets = bundles[{manifest, bundle}].assets;
    if (pack && !assets) assets = std::make_shared<PackAssets>("assets of " + manifest + "/" + bundle, pack);
    onLoaded(assets.get());
}

Routine AssetBundleManager::LoadLevelAsync(std::string manifest, std::string bundle, std::string level, bool isAdditive) {
    const std::string name = RemapVariantName(manifest, bundle);
    LoadAssetBundle(manifest, name);
    std::string error;
    while (IsInitialized(manifest) && !GetLoadedAssetBundle(manifest, name, &error) && error.empty()) co_await NextFrame();
    const Bundle pack = GetLoadedAssetBundle(manifest, name);
    if (!pack) {
        Log::Error("The scene {} can't be loaded: {}", level, error);
        co_return;
    }
    PackFiles::Add(manifest + "/" + name, pack);
    const Scenes::Loading loading = Scenes::Load(level, isAdditive ? Scenes::Mode::Additive : Scenes::Mode::Single);
    while (!loading.IsDone()) co_await NextFrame();
}

// On the device

std::string AssetBundleManager::CachedFile(const std::string& manifest, const std::string& bundle) const {
    const auto known = manifests.find(manifest);
    const CategoryManifest::Entry* entry = known == manifests.end() ? nullptr : known->second->Find(bundle);
    return entry ? Files::PlayerFolder() + "/" + cacheFolder + "/" + manifest + "/" + bundle + "/" + entry->hash : "";
}

bool AssetBundleManager::IsAssetBundleInCache(const std::string& manifest, const std::string& bundle) const {
    const std::string file = CachedFile(manifest, bundle);
    return !file.empty() && Files::Exists(file);
}

bool AssetBundleManager::ClearCachedVersions(const std::string& manifest, const std::string& bundle) {
    const std::string file = CachedFile(manifest, bundle);
    return !file.empty() && Files::Delete(file.substr(0, file.rfind('/')));
}

int64_t AssetBundleManager::CacheSpaceOccupied() const {
    const std::string folder = Files::PlayerFolder() + "/" + cacheFolder;
    int64_t sum = 0;
    for (const std::string& file : Files::List(folder)) sum += static_cast<int64_t>(Files::Size(folder + "/" + file));
    return sum;
}

}  // namespace AssetBundles
