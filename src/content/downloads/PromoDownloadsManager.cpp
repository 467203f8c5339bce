#include "content/downloads/PromoDownloadsManager.h"

#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"

REGISTER(PromoDownloadsManager, ZOAssetBundlesManager) {}

void PromoDownloadsManager::RequestDownload(const std::string& bundle, Received onReceived) {
    if (isManifestInitialized) return Ask(bundle, std::move(onReceived));
    Component::Start(AskWhenReady(bundle, std::move(onReceived)));
}

Routine PromoDownloadsManager::AskWhenReady(std::string bundle, Received onReceived) {
    while (!isManifestInitialized) co_await NextFrame();
    Ask(bundle, std::move(onReceived));
}

void PromoDownloadsManager::Ask(const std::string& bundle, Received onReceived) {
    if (const std::shared_ptr<const Pack> pack = GetBundleLoadedData(bundle)) {
        Log::Warning("RequestLoadBundle - Invoke callback: this shouldn't happen, bundle should have been unloaded");
        if (onReceived) onReceived(pack);
        return;
    }
    callbacks[bundle].push_back(std::move(onReceived));
    DeclareBundle(bundle, false);
    SetBundleAsDownloadable(bundle, true);
    RequestLoadBundle(bundle, this);
}

void PromoDownloadsManager::OnRequestedBundleLoaded(const std::string& bundle, const std::shared_ptr<const Pack>& pack) {
    for (const Received& onReceived : std::exchange(callbacks[bundle], {}))
        if (onReceived) onReceived(pack);
}

void PromoDownloadsManager::RequestUnload(const std::string& bundle, std::function<void(bool)> onUnloaded) {
    RequestUnloadBundle(bundle, this);
    Component::Start(WaitUntilUnloaded(bundle, std::move(onUnloaded)));
}

Routine PromoDownloadsManager::WaitUntilUnloaded(std::string bundle, std::function<void(bool)> onUnloaded) {
    while (BundleExists(bundle) && GetUnloadProgress(bundle) < 1) co_await NextFrame();
    if (onUnloaded) onUnloaded(true);
}
