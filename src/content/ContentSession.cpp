#include "content/ContentSession.h"

#include "content/SpriteCacheManager.h"
#include "content/downloads/CustomizationDownloadManager.h"
#include "content/downloads/PromoDownloadsManager.h"

void ContentSession::RemoveSpriteFromCache(const std::string& url) {
    if (SpriteCacheManager* pictures = SpriteCacheManager::Instance()) pictures->RemoveSpriteFromCache(url);
}

void ContentSession::SyncBundleIdsWithServer() {
    if (auto* looks = CustomizationDownloadManager::Get()) looks->SyncBundleIdsWithServer(true);
}

void ContentSession::UnloadPromotions() {
    if (auto* promotions = PromoDownloadsManager::Get()) promotions->UnloadAllBundles();
}

void ContentSession::ResumeDownloads() {
    ZOAssetBundlesControl::PauseAllAssetBundleManagers(false);
    if (auto* looks = CustomizationDownloadManager::Get()) looks->BeginWait();
}

ContentSession::MandatoryDownloads ContentSession::GetMandatoryDownloads() {
    const auto* looks = CustomizationDownloadManager::Get();
    if (!looks || !looks->IsWaitedFor()) return {};
    return {.isPending = true,
            .progress = looks->GetDownloadProgress(looks->GetBundlesByPriority(ZOAssetBundlesManager::PriorityLayer::High))};
}

bool ContentSession::IsManifestReady() {
    const auto* looks = CustomizationDownloadManager::Get();
    return !looks || looks->IsReady() || !looks->IsWaitedFor();
}

void ContentSession::DownloadCustomization() {
    if (auto* looks = CustomizationDownloadManager::Get()) looks->StartDownloadBundles();
}
