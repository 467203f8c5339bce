#pragma once

#include <utility>

#include "content/DownloadsBaseManager.h"
#include "content/downloads/ExternalSpriteDownloadManager.h"
#include "content/downloads/PackRecords.h"
#include "engine/objects/Event.h"

// The pictures that come in packs. Each look-up gives null until the picture is here; OnBundleLoadedInRam tells when it is.

/// Entries by their ids, kept pack by pack in the order in which the packs came.
template <typename Entry>
class PackTables {
public:
    /// An empty one, also for a pack that comes again.
    std::map<std::string, Entry>& Add(const std::string& bundle) {
        Remove(bundle);
        return tables.emplace_back(bundle, std::map<std::string, Entry>()).second;
    }
    void Remove(const std::string& bundle) {
        std::erase_if(tables, [&](const auto& table) { return table.first == bundle; });
    }
    const Entry* Find(const std::string& id) const {
        for (const auto& [bundle, table] : tables)
            if (const auto found = table.find(id); found != table.end() && found->second.sprite) return &found->second;
        return nullptr;
    }

private:
    std::vector<std::pair<std::string, std::map<std::string, Entry>>> tables;
};

class BadgesDownloadManager final : public DownloadsBaseManager<BadgesDownloadManager, ExternalSpriteDownloadManager> {
public:
    Event<int, const BadgeData&> OnBundleLoadedInRam;
    const BadgeData* GetBadgeData(int badgeId) const;

private:
    Names NamedPacks() const override;
    void OnRequestedBundleLoadedSuccessfully(const std::string& bundle, const PackAssets& assets) override;

    std::map<int, BadgeData> badges;
};

/// Of players' pictures, by the names of the collections' tiers ("frame_3").
class FramesDownloadManager final : public DownloadsBaseManager<FramesDownloadManager, ExternalSpriteDownloadManager> {
public:
    Event<const std::string&, Sprite*> OnBundleLoadedInRam;
    const FrameBundleData* GetFramesBundleData(const std::string& frameId) const { return frames.Find(frameId); }

private:
    Names NamedPacks() const override;
    void OnRequestedBundleLoadedSuccessfully(const std::string& bundle, const PackAssets& assets) override;

    PackTables<FrameBundleData> frames;
};

/// By the icons that the missions' configuration names. Packs that no mission of today needs may go.
class MissionsDownloadManager final : public DownloadsBaseManager<MissionsDownloadManager, ExternalSpriteDownloadManager> {
public:
    Event<const std::string&, Sprite*> OnBundleLoadedInRam;
    const MissionBundleData* GetMissionBundleData(const std::string& iconId) const { return missions.Find(iconId); }

    void NotifyUseOfBundles(const Names& bundles) { RequestLoadBundles(bundles, this); }
    void NotifyDismissForBundles(const Names& bundles);
    /// Also those that are on their way.
    void UnLoadAllBundles() { NotifyDismissForBundles({declaredBundles.begin(), declaredBundles.end()}); }

private:
    Names NamedPacks() const override;
    void OnRequestedBundleLoadedSuccessfully(const std::string& bundle, const PackAssets& assets) override;

    PackTables<MissionBundleData> missions;
};

class SeasonDownloadManager final : public DownloadsBaseManager<SeasonDownloadManager, ExternalSpriteDownloadManager> {
public:
    Event<const std::string&, SeasonBundleData&> OnBundleLoadedInRam;  // the pack's name
    SeasonBundleData* GetData(const std::string& bundle) const;

private:
    Names NamedPacks() const override;
    void OnRequestedBundleLoadedSuccessfully(const std::string& bundle, const PackAssets& assets) override;

    std::map<std::string, Ref<SeasonBundleData>> themes;  // by pack
};

/// The tickets that let a player into a tier for nothing, by their product ids.
class TierFreeTicketsDownloadManager final : public DownloadsBaseManager<TierFreeTicketsDownloadManager, ExternalSpriteDownloadManager> {
public:
    Event<int, Sprite*> OnBundleLoadedInRam;
    Sprite* GetSprite(int ticketId) const;

private:
    Names NamedPacks() const override { return {"tier_free_tickets"}; }
    void OnRequestedBundleLoadedSuccessfully(const std::string& bundle, const PackAssets& assets) override;

    std::map<int, Ref<Sprite>> tickets;
};

/// Of the tiers that didn't come with the game, by their packs.
class TierImagesDownloadManager final : public DownloadsBaseManager<TierImagesDownloadManager, ExternalSpriteDownloadManager> {
public:
    Event<const std::string&, Sprite*, Sprite*> OnBundleLoadedInRam;  // the pack's name, its logo and its view
    Sprite* GetLogoSprite(const std::string& bundle) const;
    Sprite* GetSnapSprite(const std::string& bundle) const;

private:
    Names NamedPacks() const override;
    void OnRequestedBundleLoadedSuccessfully(const std::string& bundle, const PackAssets& assets) override;

    std::map<std::string, Ref<TierImagesBundleData>> images;
};

/// Only those that are offered soon are fetched, and they are in memory only while they can be seen.
class TierStarterKitsDownloadManager final : public DownloadsBaseManager<TierStarterKitsDownloadManager, ExternalSpriteDownloadManager> {
public:
    Event<const std::string&, TierStarterKitBundleData&> OnBundleLoadedInRam;  // the pack's name
    TierStarterKitBundleData* GetData(const std::string& bundle) const;

    void SetRequestsAsDownloadable(const Names& bundles);
    void SetRequestsLoadInRam(const Names& bundles, bool loadInRamState);

private:
    Names NamedPacks() const override;
    bool AreWantedAtOnce() const override { return false; }
    void OnRequestedBundleLoadedSuccessfully(const std::string& bundle, const PackAssets& assets) override;

    std::map<std::string, Ref<TierStarterKitBundleData>> kits;
};
