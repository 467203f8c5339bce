#include "content/downloads/SpriteManagers.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GoalsConfigurationHandlers.h"
#include "config/handlers/SeasonConfigurationHandler.h"
#include "config/handlers/TierStarterKitsConfigurationHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "engine/objects/TypeInfo.h"

REGISTER(BadgesDownloadManager, ZOAssetBundlesManager) {}
REGISTER(FramesDownloadManager, ZOAssetBundlesManager) {}
REGISTER(MissionsDownloadManager, ZOAssetBundlesManager) {}
REGISTER(SeasonDownloadManager, ZOAssetBundlesManager) {}
REGISTER(TierFreeTicketsDownloadManager, ZOAssetBundlesManager) {}
REGISTER(TierImagesDownloadManager, ZOAssetBundlesManager) {}
REGISTER(TierStarterKitsDownloadManager, ZOAssetBundlesManager) {}

namespace {

using Names = ZOAssetBundlesManager::Names;

/// The packs that the rows of a sheet name; they may repeat.
template <typename Rows, typename Row>
Names PacksOf(const Rows& rows, std::string Row::*pack) {
    Names names;
    for (const Row& row : rows) names.push_back(row.*pack);
    return names;
}

template <typename T>
T* Find(const std::map<std::string, Ref<T>>& known, const std::string& name) {
    const auto found = known.find(name);
    return found == known.end() ? nullptr : found->second.Get();
}

template <typename Entry, typename Record>
void TakeIn(const std::string& bundle, const PackAssets& assets, std::vector<Entry> Record::*entries, PackTables<Entry>& tables,
            Event<const std::string&, Sprite*>& loaded) {
    std::map<std::string, Entry>& table = tables.Add(bundle);
    for (const Record* record : assets.All<Record>())
        for (const Entry& entry : record->*entries) {
            table.insert_or_assign(entry.Id, entry);
            loaded.Raise(entry.Id, entry.sprite.Get());
        }
}

}  // namespace

// Badges

Names BadgesDownloadManager::NamedPacks() const {
    return PacksOf(ConfigurationHandlers::Current().BadgesConfigs->Data, &BadgeConfigData::Package);
}

void BadgesDownloadManager::OnRequestedBundleLoadedSuccessfully(const std::string& /*bundle*/, const PackAssets& assets) {
    for (const BadgeBundleData* list : assets.All<BadgeBundleData>())
        for (const BadgeData& badge : list->bagdes) {
            badges.insert_or_assign(badge.Id, badge);
            OnBundleLoadedInRam.Raise(badge.Id, badge);
        }
}

const BadgeData* BadgesDownloadManager::GetBadgeData(int badgeId) const {
    const auto found = badges.find(badgeId);
    return found == badges.end() || !found->second.sprite ? nullptr : &found->second;
}

// Frames

Names FramesDownloadManager::NamedPacks() const {
    return PacksOf(ConfigurationHandlers::Current().CollectionsConfigs->tiers, &GolfCollectionTierConfigData::BundleName);
}

void FramesDownloadManager::OnRequestedBundleLoadedSuccessfully(const std::string& bundle, const PackAssets& assets) {
    TakeIn(bundle, assets, &FramesBundle::frames, frames, OnBundleLoadedInRam);
}

// Missions

Names MissionsDownloadManager::NamedPacks() const {
    return PacksOf(ConfigurationHandlers::Current().MissionsConfigs->missions, &GolfMissionConfigData::packageBundle);
}

void MissionsDownloadManager::OnRequestedBundleLoadedSuccessfully(const std::string& bundle, const PackAssets& assets) {
    TakeIn(bundle, assets, &MissionsBundle::missions, missions, OnBundleLoadedInRam);
}

void MissionsDownloadManager::NotifyDismissForBundles(const Names& bundles) {
    for (const std::string& bundle : bundles) {
        declaredBundles.erase(bundle);
        missions.Remove(bundle);
    }
    RequestUnloadBundles(bundles, this);
}

// Seasons

Names SeasonDownloadManager::NamedPacks() const {
    return PacksOf(ConfigurationHandlers::Current().SeasonConfigs->GetSeasonsData(), &SeasonConfigData::Package);
}

void SeasonDownloadManager::OnRequestedBundleLoadedSuccessfully(const std::string& bundle, const PackAssets& assets) {
    for (SeasonBundleData* theme : assets.All<SeasonBundleData>()) {
        themes.insert_or_assign(bundle, Ref<SeasonBundleData>(theme));
        OnBundleLoadedInRam.Raise(bundle, *theme);
    }
}

SeasonBundleData* SeasonDownloadManager::GetData(const std::string& bundle) const {
    return Find(themes, bundle);
}

// Tickets

void TierFreeTicketsDownloadManager::OnRequestedBundleLoadedSuccessfully(const std::string& /*bundle*/, const PackAssets& assets) {
    for (const TierFreeTicketBundleData* list : assets.All<TierFreeTicketBundleData>())
        for (const FreeTicketData& ticket : list->freeTickets) {
            tickets.insert_or_assign(ticket.freeTicketId, ticket.sprite);
            OnBundleLoadedInRam.Raise(ticket.freeTicketId, ticket.sprite.Get());
        }
}

Sprite* TierFreeTicketsDownloadManager::GetSprite(int ticketId) const {
    const auto found = tickets.find(ticketId);
    return found == tickets.end() ? nullptr : found->second.Get();
}

// Tiers

Names TierImagesDownloadManager::NamedPacks() const {
    return PacksOf(ConfigurationHandlers::Current().TiersConfigs->TiersConfigByID, &TierConfig::PackageName);
}

void TierImagesDownloadManager::OnRequestedBundleLoadedSuccessfully(const std::string& bundle, const PackAssets& assets) {
    for (TierImagesBundleData* one : assets.All<TierImagesBundleData>()) {
        images.insert_or_assign(bundle, Ref<TierImagesBundleData>(one));
        OnBundleLoadedInRam.Raise(bundle, one->Logo.Get(), one->Snap.Get());
    }
}

Sprite* TierImagesDownloadManager::GetLogoSprite(const std::string& bundle) const {
    const TierImagesBundleData* found = Find(images, bundle);
    return found ? found->Logo.Get() : nullptr;
}
Sprite* TierImagesDownloadManager::GetSnapSprite(const std::string& bundle) const {
    const TierImagesBundleData* found = Find(images, bundle);
    return found ? found->Snap.Get() : nullptr;
}

// Starter kits

Names TierStarterKitsDownloadManager::NamedPacks() const {
    return PacksOf(ConfigurationHandlers::Current().TierStarterKitsConfigs->StarterKitsByID, &TierStarterKitsData::Package);
}

void TierStarterKitsDownloadManager::SetRequestsAsDownloadable(const Names& bundles) {
    DeclareNew(bundles);
    SetBundlesAsDownloadable(bundles, true);
}

void TierStarterKitsDownloadManager::SetRequestsLoadInRam(const Names& bundles, bool loadInRamState) {
    if (!loadInRamState) return RequestUnloadBundles(bundles, this);
    SetRequestsAsDownloadable(bundles);
    RequestLoadBundles(bundles, this);
}

void TierStarterKitsDownloadManager::OnRequestedBundleLoadedSuccessfully(const std::string& bundle, const PackAssets& assets) {
    for (TierStarterKitBundleData* kit : assets.All<TierStarterKitBundleData>()) {
        kits.insert_or_assign(bundle, Ref<TierStarterKitBundleData>(kit));
        OnBundleLoadedInRam.Raise(bundle, *kit);
    }
}

TierStarterKitBundleData* TierStarterKitsDownloadManager::GetData(const std::string& bundle) const {
    return Find(kits, bundle);
}
