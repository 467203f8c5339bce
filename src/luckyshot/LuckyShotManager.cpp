#include "luckyshot/LuckyShotManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/handlers/LuckyShotConfigHandler.h"
#include "engine/data/Utf8.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Message.h"

namespace {

constexpr const char* sessionsKey = "_ppk_lssc";

const GeneralConfigHandler& Values() {
    return *ConfigurationHandlers::Current().GeneralConfigs;
}

}  // namespace

REGISTER(LuckyShotManager) {}

void LuckyShotManager::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<ILuckyShot>(this);
    ServeRoomsBelow<ILuckyShotButton>(this);
    game = &Object().Add<LuckyShotGame>();
}

void LuckyShotManager::OnStart() {
    if (GolfNetworkManager* link = GolfNetworkManager::Instance()) link->OnConnectionEnded.Once(this, &LuckyShotManager::OnConnectionEnded);
}

bool LuckyShotManager::LuckyShotButtonHasBadge() const {
    return Values().GetBoolAbTestedValue("luckyShotButtonHasBadge", false);
}
bool LuckyShotManager::LuckyShotIsTriggeredAtStartup() const {
    return Values().GetBoolAbTestedValue("luckyShotIsTriggeredAtStartup", false);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// What may be played

void LuckyShotManager::OnSessionStateReceived() {
    Settings::Player().SetInt(sessionsKey, SessionCounter() + 1);
}

int LuckyShotManager::SessionCounter() const {
    return Settings::Player().GetInt(sessionsKey);
}

void LuckyShotManager::OnDataReceived(const golf::lucky_shot& next) {
    status = next;
    nextFreeShotAt = NativeTime::Now() + static_cast<double>(next.secs_until_next_free_lucky_shot);
    const auto* prizes = ConfigurationHandlers::Current().LuckyShotConfigs->GetGoldenShotPrizesConfig(next.prizeId);
    isFreeShotAvailable = prizes && Utf8::Lower(prizes->PrizeTag) == "daily_free";
}

float LuckyShotManager::TimeToNextFreeShot() const {
    return static_cast<float>(std::max(0.0, nextFreeShotAt - NativeTime::Now()));
}

bool LuckyShotManager::IsWon(int prize) const {
    const auto index = static_cast<size_t>(prize);
    return !isFreeShotAvailable && status && index < status->already_won.size() && status->already_won[index] == 1;
}

int LuckyShotManager::AvailablePrizes() const {
    constexpr int prizes = 4;  // in the cup, and on three rings
    int left = 0;
    for (int prize = 0; prize < prizes; ++prize) left += !IsWon(prize);
    return left;
}

void LuckyShotManager::RequestUpdate() {
    UpdateArrived = false;
    using req = golf::req;
    update =
        Question::Ask<req::lucky_shot_update_response>(golf::Message(req::lucky_shot_update_request), this, [this](const auto& answer) {
            const golf::lucky_shot* next = answer.Success();
            if (!next) return;
            UpdateArrived = true;
            OnDataReceived(*next);
            OnUpdateResponse.Raise();
        });
}

void LuckyShotManager::StartGameLuckyShot() {
    if (status) game->Begin();
}

/// Also while the hole is still being prepared: nothing may stay dark or deaf.
void LuckyShotManager::OnConnectionEnded() {
    isFreeShotAvailable = false;
    game->End();
}
