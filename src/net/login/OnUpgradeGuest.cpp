#include "net/login/OnUpgradeGuest.h"

#include "net/GolfNetworkManager.h"
#include "protocol/Message.h"

CALLBACK_HANDLER(OnUpgradeGuest)

OnUpgradeGuest::OnUpgradeGuest() {
    RegisterEvent<golf::req::upgrade_guest_response>(&OnUpgradeGuest::Received);
}

void OnUpgradeGuest::Send(const UpgradeGuestData& upgradeData, Callback callback) {
    using Corvalen::ZOLoginFlow::IdSource;
    receiveCallback = std::move(callback);
    golf::req message = golf::Message(golf::req::upgrade_guest_request);
    golf::upgrade_guest& request = message.upgrade_guest_request_data.Make();
    if (upgradeData.idSource == IdSource::Facebook) request.facebook_token = upgradeData.token;
    if (upgradeData.idSource == IdSource::Apple) request.apple_grant_code = upgradeData.token;
    request.full_name = upgradeData.firstName;
    GolfNetworkManager::Send(std::move(message));
}

void OnUpgradeGuest::Received(const golf::upgrade_guest_result& answer) {
    if (const Callback callback = std::exchange(receiveCallback, {})) callback(answer);
    Answered.Raise(answer.result == golf::upgrade_guest_result::success);
}
