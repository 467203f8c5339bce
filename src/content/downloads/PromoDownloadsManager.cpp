#include "content/downloads/PromoDownloadsManager.h"

#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"

REGISTER(PromoDownloadsManager, ZOAssetBundlesManager) {}

void PromoDownloadsManager::RequestDownload(const std::string& bundle, Received onReceived) {
    callbacks[bundle].push_back(std::move(onReceived));
    if (isManifestInitialized) Ask(bundle);
}

void PromoDownloadsManager::Ask(const std::string& bundle) {
    if (const std::shared_ptr<const Pack> pack = GetBundleLoadedData(bundle)) {
        Log::Warning("RequestLoadBundle - Invoke callback: this shouldn't happen, bundle should have been unloaded");
        return Answer(bundle, pack);
    }
    DeclareBundle(bundle, false);
    SetBundleAsDownloadable(bundle, true);
    RequestLoadBundle(bundle, this);
}

void PromoDownloadsManager::Answer(const std::string& bundle, const std::shared_ptr<const Pack>& pack) {
    if (!pack) Log::Warning("the pack {} can't be had: offers do without it", bundle);
    const auto asked = callbacks.extract(bundle);
    if (!asked) return;
    for (const Received& onReceived : asked.mapped())
        if (onReceived) onReceived(pack);
}

PromoDownloadsManager::Names PromoDownloadsManager::Awaited() const {
    Names awaited;
    for (const auto& [bundle, asked] : callbacks) awaited.push_back(bundle);
    return awaited;
}

void PromoDownloadsManager::OnManifestInitializationCompleted() {
    isManifestInitialized = true;
    for (const std::string& bundle : Awaited()) Ask(bundle);
}

void PromoDownloadsManager::OnManifestInitializationFailed() {
    for (const std::string& bundle : Awaited()) Answer(bundle, nullptr);
}

void PromoDownloadsManager::RequestUnload(const std::string& bundle, std::function<void(bool)> onUnloaded) {
    RequestUnloadBundle(bundle, this);
    Component::Start(WaitUntilUnloaded(bundle, std::move(onUnloaded)));
}

Routine PromoDownloadsManager::WaitUntilUnloaded(std::string bundle, std::function<void(bool)> onUnloaded) {
    while (BundleExists(bundle) && GetUnloadProgress(bundle) < 1) co_await NextFrame();
    if (onUnloaded) onUnloaded(true);
}
