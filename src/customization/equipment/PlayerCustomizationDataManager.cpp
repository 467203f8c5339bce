#include "customization/equipment/PlayerCustomizationDataManager.h"

#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/ItemEvents.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"

REGISTER(PlayerCustomizationDataManager) {
    Field("BallItems", &PlayerCustomizationDataManager::BallItems);
    Field("Clubs", &PlayerCustomizationDataManager::Clubs);
}
REGISTER(GolfOpponentsCustomizationManager) {}

using Slot = CustomizationSlotId;

void PlayerCustomizationDataManager::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IItemOwner>(this);
    CustomizationDataHolder::OnNewPlayerDataReceivedFromServer.Add(this, &PlayerCustomizationDataManager::ApplyData);
}

void PlayerCustomizationDataManager::OnStart() {
    if (BallItems) {
        BallItems->OnInitializationFinished.Do(this, [this] { PutOn(Slot::BallItems); });
        BallItems->OnItemEquipped.Do(this, [](int item) { ItemEvents::Equipped(item); });
    }
    if (Clubs) Clubs->OnInitializationFinished.Do(this, [this] { PutOn(Slot::Clubs); });
    const Match* match = Match::Instance();
    CharacterCustomizationHandler* ball =
        match && match->ThePlayer ? match->ThePlayer->GetInChildren<CharacterCustomizationHandler>(true) : nullptr;
    if (ball) ShowOn(*ball);
    ApplyData();
}

void PlayerCustomizationDataManager::ShowOn(CharacterCustomizationHandler& ball) {
    shownOn.emplace_back(&ball);
    ball.OnInitializationFinished.Add(this, &PlayerCustomizationDataManager::ShowBall);
    ShowBall();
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
}

void PlayerCustomizationDataManager::PutOn(CustomizationSlotId slot) {
    const std::vector<int>* ids = CustomizationDataHolder::GetDataList(slot);
    CharacterCustomizationHandler* handler = GetCustomizationHandlerForSlot(slot);
    if (!ids || !handler) return;
    handler->SetEquippedItems(*ids);
    if (slot == Slot::BallItems) ShowBall();
}

void PlayerCustomizationDataManager::ShowBall() {
    if (!BallItems) return;
    for (const Ref<CharacterCustomizationHandler>& ball : shownOn)
        if (ball) ball->SetEquippedItems(BallItems->GetEquippedItems());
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
    CustomizationDataHolder::SetDataList(slot, GetCustomizationHandlerForSlot(slot)->GetEquippedItems());
    if (slot == Slot::BallItems) ShowBall();
    return true;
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
    for (CharacterCustomizationHandler* handler : player->Object().GetAllInChildren<CharacterCustomizationHandler>(true))
        handler->SetEquippedItems(worn->at(handler->ThisCharacter == FilterBall ? Slot::BallItems : Slot::Clubs));
}
