#include "net/SettingsReset.h"

#include "config/RoomsAbove.h"
#include "engine/storage/Settings.h"
#include "net/GolfNetworkManager.h"
#include "net/login/LoginFlow.h"

using Corvalen::ZOLoginFlow::LoginFlow;

void GameUtils::ClearSettingsWithoutRestart() {
    if (LoginFlow* login = LoginFlow::Instance())
        login->OnHostChanged();  // else it would not store the account again: it remembers having done so
    Settings::Player().DeleteAll();
    if (IContentPackCache* packs = RoomAbove<IContentPackCache>()) packs->Clear();
    if (GolfNetworkManager* network = GolfNetworkManager::Instance()) {
        network->DisconnectFromServer(false);
        network->TryToLoginToServer(false);
    }
}
