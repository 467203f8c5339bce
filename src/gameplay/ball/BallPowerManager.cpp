#include "gameplay/ball/BallPowerManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GameplayFeaturesHandlers.h"
#include "core/services/RoomAbove.h"
#include "engine/data/Numbers.h"
#include "engine/objects/TypeInfo.h"
#include "engine/storage/Settings.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Message.h"
#include "protocol/Shop.h"

REGISTER(BallPowerManager) {}

namespace {

constexpr const char* equippedKey = "savedEquppedStringIDS";  // "9000,9001,"

}  // namespace

void BallPowerManager::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IBallPowerOwner>(this);
}

void BallPowerManager::initialize() {
    equipped.clear();
    BallPowersDataById.clear();
    powers = ConfigurationHandlers::Current().BallPowersConfigs;
    for (const BallPowerConfig& power : powers->powersConfigByID) BallPowersDataById[power.ID] = {.Id = power.ID, .config = &power};
}

const BallPowerData* BallPowerManager::GetBallPower(int id) const {
    const auto found = BallPowersDataById.find(id);
    return found == BallPowersDataById.end() ? nullptr : &found->second;
}

std::vector<const BallPowerData*> BallPowerManager::GetEquippedBallPowers() const {
    std::vector<const BallPowerData*> all;
    for (int id : equipped) all.push_back(&BallPowersDataById.at(id));
    return all;
}

bool BallPowerManager::Equip(int id) {
    const auto power = BallPowersDataById.find(id);
    if (power == BallPowersDataById.end() || power->second.IsEquipped || power->second.Quantity < 0) return false;
    power->second.IsEquipped = true;
    equipped.push_back(id);
    Save();
    return true;
}

void BallPowerManager::Unequip(int id) {
    if (std::erase(equipped, id) == 0) return;
    BallPowersDataById.at(id).IsEquipped = false;
    Save();
}

void BallPowerManager::Save() const {
    std::string ids;
    for (int id : equipped) ids += std::to_string(id) + ",";
    Settings::Player().SetText(equippedKey, ids);
}

void BallPowerManager::Load() {
    const std::string ids = Settings::Player().GetText(equippedKey);
    for (size_t start = 0; start < ids.size();) {
        const size_t end = std::min(ids.find(',', start), ids.size());
        Equip(Numbers::ParseInt(std::string_view(ids).substr(start, end - start)).value_or(0));
        start = end + 1;
    }
}

void BallPowerManager::SetBallPowerQuantity(int id, int quantity) {
    const auto power = BallPowersDataById.find(id);
    if (power == BallPowersDataById.end()) return;
    power->second.Quantity = quantity;
    Load();
}

bool BallPowerManager::ConsumeBallPower(int id) {
    const BallPowerData* power = GetBallPower(id);
    if (!power || power->Quantity < 1) return false;
    GolfNetworkManager::Send(golf::Message<golf::req::consume_perk_request>({.perk_id = static_cast<std::uint32_t>(id)}));
    SetBallPowerQuantity(id, power->Quantity - 1);
    return true;
}
