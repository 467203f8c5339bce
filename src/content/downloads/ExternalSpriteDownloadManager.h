#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>

#include "content/downloads/ZOAssetBundlesManager.h"
#include "engine/canvas/Sprite.h"
#include "engine/objects/Ref.h"

/// A category whose packs hold pictures that the configuration names. They come while the player is in the menus; until then, and without
/// a network, whoever shows them has something else to show.
class ExternalSpriteDownloadManager : public ZOAssetBundlesManager, public Corvalen::ZOAssetBundles::IBundleRequestor {
public:
    void OnStart() override;
    void OnDestroy() override;

    void OnRequestedBundleLoaded(const std::string& bundle, const std::shared_ptr<const Pack>& pack) override;
    void OnRequestedBundleLoadingFailed(const std::string& /*bundle*/) override {}

protected:
    /// The packs that the configuration names now.
    virtual Names NamedPacks() const = 0;
    /// Null until it is here.
    Sprite* Find(const std::string& bundle, const std::string& picture) const;

private:
    void OnConfigurationFileProcessed();
    Routine WaitForMenusAndLoadBundles();

    std::set<std::string> declaredBundles;
    std::map<std::string, std::map<std::string, Ref<Sprite>>> pictures;  // by pack and name
};

/// The tickets that let a player into a tier for nothing, by their product ids.
class TierFreeTicketsDownloadManager final : public ExternalSpriteDownloadManager {
public:
    Sprite* GetSprite(int ticketId) const;

private:
    Names NamedPacks() const override;
};

/// The pictures of the tiers that didn't come with the game.
class TierImagesDownloadManager final : public ExternalSpriteDownloadManager {
public:
    Sprite* GetLogoSprite(const std::string& package) const { return Find(package, "logo"); }
    Sprite* GetSnapSprite(const std::string& package) const { return Find(package, "snap"); }

private:
    Names NamedPacks() const override;
};
