#include "content/downloads/CustomizationDownloadManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/CustomizationDataHandler.h"
#include "content/OnBundleStatus.h"
#include "engine/data/Numbers.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"

REGISTER(CustomizationDownloadManager, ZOAssetBundlesManager) {
    FIELDS(longestWait);
}

namespace {

constexpr double betweenReports = 2.5;  // seconds

}  // namespace

void CustomizationDownloadManager::BeginWait() {
    endOfWait = RealTime::Now() + longestWait;
}

bool CustomizationDownloadManager::IsWaitedFor() const {
    const Names worn = GetBundlesByPriority(PriorityLayer::High);
    return !worn.empty() && !AreAllBundlesInRam(worn) && !HasCompromisedDownloads() && RealTime::Now() < endOfWait;
}

void CustomizationDownloadManager::OnFrame() {
    ExternalSpriteDownloadManager::OnFrame();
    if (newBundlesDownloaded && FrameTime::Now() - lastSyncWithServerTime > betweenReports) SyncBundleIdsWithServer(false);
}

ZOAssetBundlesManager::Names CustomizationDownloadManager::NamedPacks() const {
    Names names;
    for (const CustomizationItemConfig& item : ConfigurationHandlers::Current().CustomizationConfigs->GetItems())
        if (item.IsInPack()) names.push_back(item.Package);
    return names;
}

void CustomizationDownloadManager::SyncBundleIdsWithServer(bool force) {
    if (!force && !newBundlesDownloaded) return;
    newBundlesDownloaded = false;
    lastSyncWithServerTime = FrameTime::Now();
    std::vector<int> ids;
    for (const std::string& bundle : GetCachedBundles())
        if (const int id = ExtractPackageNumericId(bundle); id >= 0) ids.push_back(id);
    if (!ids.empty()) OnBundleStatus::Send(ids);
}

int CustomizationDownloadManager::ExtractPackageNumericId(const std::string& name) {
    const size_t mark = name.rfind('_');
    if (mark == std::string::npos) return -1;
    return std::max(Numbers::ParseInt(std::string_view(name).substr(mark + 1)).value_or(-1), -1);
}
