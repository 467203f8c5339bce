#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "content/downloads/PackAssets.h"
#include "content/packs/ZODownloader.h"
#include "core/scene/Manager.h"

namespace Corvalen::ZOAssetBundles {
class CategoryManifest;
class Pack;
}  // namespace Corvalen::ZOAssetBundles

namespace AssetBundles {

using Manifest = std::shared_ptr<const Corvalen::ZOAssetBundles::CategoryManifest>;
using Bundle = std::shared_ptr<const Corvalen::ZOAssetBundles::Pack>;

/// A pack on its way into memory.
struct AssetBundleDownloadOperation : Corvalen::ZODownloader::FileOperation {
    std::string manifestName, assetBundleName, url;
    bool done = false;
    std::string error;   // empty when all is well
    Bundle assetBundle;  // once it is done
};

/// The older loader of content packs: opens packs of several manifests by name, together with what they need, and keeps on the device each
/// version that it has fetched. The newer one, with priorities and room for more packs than the disk holds, is ZOAssetBundlesManager.
class AssetBundleManager final : public Manager<AssetBundleManager> {
public:
    using Operation = std::shared_ptr<AssetBundleDownloadOperation>;

    std::string BaseDownloadingURL;           // ends with "/"
    std::vector<std::string> ActiveVariants;  // the best one first: with "hd" among them, "trees" may mean "trees.hd"
    bool CacheManifestsLocally = false;       // for InitializeOffline; also on when the game's file AssetBundleCacheManifest.txt says "1"
    /// An address of its own for some packs; nothing for those that have the usual one.
    std::function<std::optional<std::string>(const std::string& manifest, const std::string& bundle)> overrideDownloadingURL;
    /// The path of a manifest's copy on the device; nothing for the usual one.
    std::function<std::optional<std::string>(const std::string& manifest)> overrideManifestLocalFileName;
    /// The copy on the device is new, or another one than before.
    Event<const std::string&, bool> OnManifestChanged;  // manifest, whether it is the first one

    /// The address of the folder in which there is one folder for each platform.
    void SetSourceAssetBundleURL(const std::string& absolutePath);
    /// That of the game's file AssetBundleServerURL.txt, if there is one.
    void SetDevelopmentAssetBundleServer();
    /// A folder of what was built with the game, without one for each platform: "packs/".
    void SetSourceAssetBundleDirectory(const std::string& relativePath);
    std::string GetManifestLocalFileName(const std::string& manifest) const;
    std::string GetAssetBundleDownloadingURL(const std::string& manifest, const std::string& bundle) const;

    /// Fetches the manifest; what is under way for it ends. It counts once the operation is done without an error.
    Operation Initialize(const std::string& manifest);
    /// With the copy of an earlier run; null when there is none.
    Operation InitializeOffline(const std::string& manifest);
    bool IsInitialized(const std::string& manifest) const { return manifests.contains(manifest); }
    /// Null forgets it.
    void SetAssetBundleManifest(const std::string& name, Manifest manifest);
    bool BundleBelongsToManifest(const std::string& manifest, const std::string& bundle) const;

    /// Opens it, and everything that it needs. Does nothing for a pack that is there or on its way.
    void LoadAssetBundle(const std::string& manifest, const std::string& bundle);
    /// The same for the variant that fits best. Null when the manifest has no such pack.
    Operation PreLoadAssetBundle(const std::string& manifest, const std::string& bundle);
    /// Lets it go, unless a pack that was loaded needs it, and what it needed.
    void UnloadAssetBundle(const std::string& manifest, const std::string& bundle);
    /// Null while it isn't there with everything that it needs; then `error` says what went wrong, if anything did.
    Bundle GetLoadedAssetBundle(const std::string& manifest, const std::string& bundle, std::string* error = nullptr) const;
    bool IsAssetBundleDownloading(const std::string& manifest, const std::string& bundle) const;
    float GetAssetBundleProgress(const std::string& manifest, const std::string& bundle) const;  // 0..1
    void AbortAssetBundleDownload(const std::string& manifest, const std::string& bundle);
    void AbortAllAssetBundleDownload(const std::string& manifest);

    /// A sprite or designer asset of a pack, which is loaded first; it lives until the pack is unloaded. Null when the pack can't be had
    /// or has none of this name and type.
    template <typename T>
    void LoadAssetAsync(const std::string& manifest, const std::string& bundle, const std::string& asset,
                        std::function<void(T*)> onLoaded) {
        Start(WaitForAssets(manifest, RemapVariantName(manifest, bundle), [asset, onLoaded](const PackAssets* assets) {
            const std::vector<T*> all = assets ? assets->All<T>() : std::vector<T*>();
            const auto found = std::ranges::find(all, asset, &Asset::name);
            onLoaded(found == all.end() ? nullptr : *found);
        }));
    }
    /// Loads the pack, and a scene in it. Ends with the scene, or with a log line.
    Routine LoadLevelAsync(std::string manifest, std::string bundle, std::string level, bool isAdditive);

    // On the device.
    bool IsAssetBundleInCache(const std::string& manifest, const std::string& bundle) const;
    /// All versions. False when something is left.
    bool ClearCachedVersions(const std::string& manifest, const std::string& bundle);
    int64_t CacheSpaceOccupied() const;  // bytes
    int64_t BytesDownloaded() const { return bytesDownloaded + bytesDownloadedSession; }
    int64_t BytesDownloadedInThisSession() const { return bytesDownloadedSession; }  // since the game last went to the background

    void OnWake() override;
    void OnPause(bool paused) override;

private:
    struct BundleData {
        Bundle assetBundle;
        std::shared_ptr<PackAssets> assets;  // once somebody has asked for one
        int refCount = 0;                    // packs that need it
        std::string errors;
        std::vector<std::string> dependencies;
        Operation downloadOp;
    };
    using Key = std::pair<std::string, std::string>;  // manifest and pack

    std::string RemapVariantName(const std::string& manifest, const std::string& bundle) const;
    std::string CachedFile(const std::string& manifest, const std::string& bundle) const;
    /// False when it was there or on its way.
    bool BeginLoading(const std::string& manifest, const std::string& bundle, bool isOffline = false);
    void Release(const Key& key);
    Routine LoadManifest(Operation operation, bool isOffline);
    Routine LoadPack(Operation operation, std::string file);
    Routine Fetch(Operation operation, std::string file);
    Routine Open(Operation operation, std::string file);
    Routine WaitForAssets(std::string manifest, std::string bundle, std::function<void(const PackAssets*)> onLoaded);
    void Finish(AssetBundleDownloadOperation& operation);

    std::map<std::string, Manifest> manifests;
    std::map<Key, BundleData> bundles;
    int64_t bytesDownloaded = 0, bytesDownloadedSession = 0;
};

}  // namespace AssetBundles
