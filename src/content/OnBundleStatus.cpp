#include "content/OnBundleStatus.h"

#include "net/GolfNetworkManager.h"
#include "protocol/Message.h"
#include "protocol/Settings.h"

CALLBACK_HANDLER(OnBundleStatus)

void OnBundleStatus::Send(const std::vector<int>& downloaded) {
    GolfNetworkManager::Send(golf::Message<golf::req::bundles_status>({.downloaded = {downloaded.begin(), downloaded.end()}}));
}
