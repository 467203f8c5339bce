#include "customization/equipment/CustomizationDataHolder.h"

#include <optional>

#include "customization/CharacterCustomizationManager.h"
#include "engine/objects/World.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "net/login/OnGetUserInfo.h"
#include "protocol/Message.h"
#include "protocol/Player.h"
#include "protocol/Request.h"

namespace {

using Slot = CustomizationSlotId;

// What a new player wears
const std::vector<int> firstBallItems = {0, 1000, 1500}, firstClubs = {500, 600, 700, 812, 900};
constexpr size_t completeBall = 3;  // skin, trail and hole effect

/// Of the running game.
struct Store final : System {
    std::optional<EquippedIds> player;  // none before the first session
    std::map<Slot, std::map<int, int>> fallbacks;
    std::map<std::uint32_t, EquippedIds> opponents;
    golf::customization_info known;  // to the server
    bool isUnchecked = false;        // something was told
    bool isDoubted = false;          // the server's last profile had something else
};

Store& Stored() {
    return World::Current().Get<Store>();
}

bool IsLuckyShot() {
    return GameStatus::Is(GameStateTypes::PlayingLuckyShot);
}

void Take(const golf::customization_info& worn) {
    EquippedIds& player = *Stored().player;
    player = {{Slot::BallItems, worn.ball_items}, {Slot::Clubs, worn.clubs}};
    if (worn.ball_items.size() < completeBall) CharacterCustomizationManager::InsertMissingItemID(player[Slot::BallItems]);
}

void SendIfChanged() {
    const Store& store = Stored();
    if (!store.player || !store.player->contains(Slot::BallItems) || !store.player->contains(Slot::Clubs)) return;
    golf::customization_info worn = CustomizationDataHolder::AsMessage();
    const GolfNetworkManager* connection = GolfNetworkManager::Instance();
    if (worn == store.known || !connection || !(connection->IsConnected() || connection->IsInReconnectableMatch())) return;
    GolfNetworkManager::Send(golf::Message<golf::req::update_equipped_items>(worn));
    Stored().known = std::move(worn);
    Stored().isUnchecked = true;
    Stored().isDoubted = false;
}

}  // namespace

void CustomizationDataHolder::OnUserChanged() {
    Stored().known = {};
}

void CustomizationDataHolder::ReadPlayerDataFromServer(const golf::session_state& state) {
    Stored().player.emplace();
    Stored().fallbacks.clear();
    if (state.equipped_items)
        Take(state.is_first_login_ever ? golf::customization_info{.clubs = firstClubs, .ball_items = firstBallItems}
                                       : *state.equipped_items);
    if (state.is_first_login_ever) SendPlayerDataToServer();
    OnNewPlayerDataReceivedFromServer.Raise();
}

bool CustomizationDataHolder::PlayerDataReady() {
    return Stored().player.has_value();
}

void CustomizationDataHolder::SendPlayerDataToServer() {
    if (IsLuckyShot() && !EquipFromCardItem) return;
    SendIfChanged();
    if (IsLuckyShot()) KeptFromLuckyShot.Raise();
    EquipFromCardItem = false;
}

void CustomizationDataHolder::CheckWhatWasTold() {
    if (std::exchange(Stored().isUnchecked, false)) OnGetUserInfo::SendPlayerInfoRequest();
}

void CustomizationDataHolder::CompareWithServer(const golf::customization_info& kept) {
    Store& store = Stored();
    if (!store.player || IsLuckyShot() || kept.clubs.empty()) return;
    const bool isOther = !(kept == AsMessage());
    const bool wasDoubted = std::exchange(store.isDoubted, isOther);
    if (!isOther) return;
    // The player may have changed something while the profile was on its way: the next one tells.
    if (!wasDoubted) return OnGetUserInfo::SendPlayerInfoRequest();
    store.isDoubted = false;
    store.known = kept;
    Take(kept);
    OnNewPlayerDataReceivedFromServer.Raise();
}

golf::customization_info CustomizationDataHolder::AsMessage() {
    golf::customization_info worn;
    if (const std::vector<int>* ballItems = GetDataList(Slot::BallItems)) {
        worn.ball_items = *ballItems;
        if (const std::vector<int>* clubs = GetDataList(Slot::Clubs)) worn.clubs = *clubs;
    }
    return worn;
}

const std::vector<int>* CustomizationDataHolder::GetDataList(CustomizationSlotId slot) {
    const std::optional<EquippedIds>& player = Stored().player;
    if (!player) return nullptr;
    auto found = player->find(slot);
    return found == player->end() ? nullptr : &found->second;
}

void CustomizationDataHolder::SetDataList(CustomizationSlotId slot, std::vector<int> ids, const std::map<int, int>& fallbacks) {
    std::optional<EquippedIds>& player = Stored().player;
    if (!player || !player->contains(slot)) return;
    (*player)[slot] = std::move(ids);
    if (!fallbacks.empty()) Stored().fallbacks[slot] = fallbacks;
}

const std::map<int, int>& CustomizationDataHolder::GetDataFallbacks(CustomizationSlotId slot) {
    return Stored().fallbacks[slot];
}

// The others

void CustomizationDataHolder::ClearOpponentsData() {
    Stored().opponents.clear();
}

void CustomizationDataHolder::ReadOpponentDataFromServer(std::uint32_t playerId, const golf::customization_info& worn) {
    Stored().opponents[playerId] = {{Slot::BallItems, worn.ball_items}, {Slot::Clubs, worn.clubs}};
}

void CustomizationDataHolder::SetOpponentDataReady() {
    OnNewOpponentDataReceivedFromServer.Raise();
}

const EquippedIds* CustomizationDataHolder::GetAllOpponentDataBySlot(std::uint32_t playerId) {
    const auto& opponents = Stored().opponents;
    auto found = opponents.find(playerId);
    return found == opponents.end() ? nullptr : &found->second;
}
