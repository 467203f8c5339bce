#include "customization/equipment/PlayerCustomizationDataManager.h"

#include <algorithm>

#include "content/downloads/CustomizationDownloadManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/ItemEvents.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "net/login/OnGetUserInfo.h"
#include "protocol/Profile.h"

REGISTER(PlayerCustomizationDataManager) {
    FIELDS(BallItems, Clubs);
}
REGISTER(GolfOpponentsCustomizationManager) {}

using Slot = CustomizationSlotId;

void PlayerCustomizationDataManager::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IItemOwner>(this);
    CustomizationDataHolder::OnNewPlayerDataReceivedFromServer.Add(this, &PlayerCustomizationDataManager::ApplyData);
    OnGetUserInfo::OwnProfileReceived.Do(this, [](const golf::user_data& profile) {
        if (profile.equipped_items) CustomizationDataHolder::CompareWithServer(*profile.equipped_items);
    });
}

void PlayerCustomizationDataManager::OnStart() {
    if (BallItems) {
        BallItems->OnInitializationFinished.Do(this, [this] { PutOn(Slot::BallItems); });
        BallItems->OnItemEquipped.Do(this, [](int item) { ItemEvents::Equipped(item); });
    }
    if (Clubs) Clubs->OnInitializationFinished.Do(this, [this] { PutOn(Slot::Clubs); });
    if (const Match* match = Match::Instance(); match && match->ThePlayer)
        for (CharacterCustomizationHandler* handler : match->ThePlayer->Object().GetAllInChildren<CharacterCustomizationHandler>(true))
            ShowOn(*handler);
    ApplyData();
}

void PlayerCustomizationDataManager::ShowOn(CharacterCustomizationHandler& handler) {
    shownOn.emplace_back(&handler);
    handler.OnInitializationFinished.Add(this, &PlayerCustomizationDataManager::ShowWorn);
    ShowWorn();
}

CharacterCustomizationHandler* PlayerCustomizationDataManager::GetCustomizationHandlerForSlot(CustomizationSlotId slot) const {
    if (slot == Slot::BallItems) return BallItems.Get();
    return slot == Slot::Clubs ? Clubs.Get() : nullptr;
}

void PlayerCustomizationDataManager::ApplyData() {
    if (!CustomizationDataHolder::PlayerDataReady()) return;
    PutOn(Slot::BallItems);
    PutOn(Slot::Clubs);
    const std::vector<int>* clubs = CustomizationDataHolder::GetDataList(Slot::Clubs);
    if (clubs && !clubs->empty() && ClubsManager::Instance()) ClubsManager::Instance()->EquipClubs(*clubs, true);
    OnDataInitialized.Raise();
    SetBundlePriorities();
}

/// What is worn comes first, then what else the player owns.
void PlayerCustomizationDataManager::SetBundlePriorities() const {
    auto* packs = CustomizationDownloadManager::Get();
    const CharacterCustomizationManager* catalogue = CharacterCustomizationManager::Instance();
    if (!packs || !catalogue) return;
    std::vector<int> worn, owned;
    for (Slot slot : {Slot::BallItems, Slot::Clubs})
        if (const std::vector<int>* ids = CustomizationDataHolder::GetDataList(slot)) worn.insert(worn.end(), ids->begin(), ids->end());
    for (const CustomizationItemData& item : catalogue->GetAllItems())
        if (item.IsOwned()) owned.push_back(item.ID());
    const std::vector<std::string> high = catalogue->GetCustomizationItemsAssetBundlePacks(worn);
    std::vector<std::string> standard = catalogue->GetCustomizationItemsAssetBundlePacks(owned);
    std::erase_if(standard, [&](const std::string& pack) { return std::ranges::find(high, pack) != high.end(); });
    packs->SetBundlePriorityLists(high, standard);
}

void PlayerCustomizationDataManager::PutOn(CustomizationSlotId slot) {
    const std::vector<int>* ids = CustomizationDataHolder::GetDataList(slot);
    CharacterCustomizationHandler* handler = GetCustomizationHandlerForSlot(slot);
    if (!ids || !handler) return;
    handler->SetTempFallbackDictionary(CustomizationDataHolder::GetDataFallbacks(slot));
    handler->SetEquippedItems(*ids);
    ShowWorn();
}

void PlayerCustomizationDataManager::ShowWorn() {
    for (const Ref<CharacterCustomizationHandler>& own : {BallItems, Clubs})
        for (const Ref<CharacterCustomizationHandler>& shown : shownOn)
            if (own && shown && shown->ThisCharacter == own->ThisCharacter && shown->GetEquippedItems() != own->GetEquippedItems())
                shown->SetEquippedItems(own->GetEquippedItems());
    OnBallChanged.Raise();
}

bool PlayerCustomizationDataManager::Equip(CustomizationSlotId slot, int id) {
    CharacterCustomizationHandler* handler = GetCustomizationHandlerForSlot(slot);
    return handler && handler->Equip(id) && Changed(slot);
}

bool PlayerCustomizationDataManager::Unequip(CustomizationSlotId slot, int id) {
    CharacterCustomizationHandler* handler = GetCustomizationHandlerForSlot(slot);
    return handler && handler->Unequip(id) && Changed(slot);
}

bool PlayerCustomizationDataManager::Changed(CustomizationSlotId slot) {
    const CharacterCustomizationHandler& handler = *GetCustomizationHandlerForSlot(slot);
    CustomizationDataHolder::SetDataList(slot, handler.GetEquippedItems(), handler.GetTempFallbackDictionary());
    ShowWorn();
    return true;
}

void PlayerCustomizationDataManager::SaveTmpState(CustomizationSlotId slot) {
    if (CharacterCustomizationHandler* handler = GetCustomizationHandlerForSlot(slot)) handler->SaveTempState();
}

void PlayerCustomizationDataManager::RestoreSavedTempState(CustomizationSlotId slot) {
    CharacterCustomizationHandler* handler = GetCustomizationHandlerForSlot(slot);
    if (!handler) return;
    handler->RestoreSavedTempState();
    Changed(slot);
}

bool PlayerCustomizationDataManager::IsEquipped(CustomizationSlotId slot, int id) const {
    const CharacterCustomizationHandler* handler = GetCustomizationHandlerForSlot(slot);
    return handler && handler->IsEquipped(id);
}

void PlayerCustomizationDataManager::UpdateFoundOrderOfItem(int productId, int foundOrder) {
    if (CharacterCustomizationManager* catalogue = CharacterCustomizationManager::Instance())
        catalogue->UpdateFoundOrderOfItem(productId, foundOrder);
}

void PlayerCustomizationDataManager::EquipBallItem(int productId) {
    Equip(Slot::BallItems, productId);
    SynchServer();
}

// The others

void GolfOpponentsCustomizationManager::OpponentDataArrived() {
    const Match* match = Match::Instance();
    if (!match) return;
    for (const Ref<GolfPlayer>& player : match->GetPlayers()) {
        if (!player || !CustomizationDataHolder::GetAllOpponentDataBySlot(player->ID())) continue;
        for (CharacterCustomizationHandler* handler : player->Object().GetAllInChildren<CharacterCustomizationHandler>(true)) {
            handler->OnInitializationFinished.RemoveAll(this);
            handler->OnInitializationFinished.Do(this, [this, id = player->ID()] { Dress(id); });
        }
        Dress(player->ID());
    }
}

void GolfOpponentsCustomizationManager::Dress(std::uint32_t playerId) {
    const Match* match = Match::Instance();
    const GolfPlayer* player = match ? match->GetPlayerById(playerId) : nullptr;
    const EquippedIds* worn = CustomizationDataHolder::GetAllOpponentDataBySlot(playerId);
    if (!player || !worn) return;
    for (CharacterCustomizationHandler* handler : player->Object().GetAllInChildren<CharacterCustomizationHandler>(true)) {
        handler->EnableTempFallbacks = false;
        handler->SetEquippedItems(worn->at(handler->ThisCharacter == FilterBall ? Slot::BallItems : Slot::Clubs));
    }
}
