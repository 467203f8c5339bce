#include "content/OnBundleStatus.h"

#include "net/GolfNetworkManager.h"
#include "protocol/Settings.h"

CALLBACK_HANDLER(OnBundleStatus)

void OnBundleStatus::Send(const std::vector<int>& downloaded) {
    golf::req message;
    message.type = golf::req::bundles_status;
    message.bundles_status_data = golf::bundles_status{.downloaded = {downloaded.begin(), downloaded.end()}};
    GolfNetworkManager::Send(std::move(message));
}
