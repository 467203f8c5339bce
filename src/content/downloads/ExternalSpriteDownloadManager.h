#pragma once

#include <map>
#include <set>
#include <string>

#include "content/downloads/PackAssets.h"
#include "content/downloads/ZOAssetBundlesManager.h"
#include "engine/objects/Routine.h"

/// A category whose packs the configuration names. They come once the player is past the first tutorial; until then, and without a network,
/// whoever shows what is in them has something else to show.
class ExternalSpriteDownloadManager : public ZOAssetBundlesManager, public Corvalen::ZOAssetBundles::IBundleRequestor {
public:
    void OnStart() override;
    void OnDestroy() override;

    void OnRequestedBundleLoaded(const std::string& bundle, const std::shared_ptr<const Pack>& pack) override;
    void OnRequestedBundleLoadingFailed(const std::string& /*bundle*/) override {}

protected:
    /// With the present configuration.
    virtual Names NamedPacks() const = 0;
    /// Whether they come by themselves, as soon as they are named.
    virtual bool AreWantedAtOnce() const { return true; }
    virtual void OnRequestedBundleLoadedSuccessfully(const std::string& bundle, const PackAssets& assets) = 0;
    /// Its assets go now.
    void OnBundleUnloadFromRam(const std::string& bundle) override { loaded->erase(bundle); }

    void DeclareNew(const Names& bundles);
    Routine WaitFirstTutorialAndLoadBundles();

    std::set<std::string> declaredBundles;

private:
    void OnConfigurationFileProcessed();

    NotCloned<std::map<std::string, PackAssets>> loaded;  // by pack
};
