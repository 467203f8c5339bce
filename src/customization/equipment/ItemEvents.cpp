#include "customization/equipment/ItemEvents.h"

#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "core/gameevents/GolfGameEvents.h"
#include "customization/CharacterCustomizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "net/GameStatus.h"

void ItemEvents::Equipped(int itemId) {
    if (GameStatus::Is(GameStateTypes::PlayingLuckyShot)) return;
    using Ids = ProductIdsMapper;
    const PlayerData* player = PlayerData::Instance();
    const ClubsManager* clubs = ClubsManager::Instance();
    const CharacterCustomizationManager* catalogue = CharacterCustomizationManager::Instance();
    const CustomizationItemData* item = catalogue ? catalogue->GetCustomizationItem(itemId) : nullptr;

    ZOGameEvents::GameEventTriggerData data{
        {"itemId", itemId},
        {"isClub", Ids::ProductIsClub(itemId)},
        {"isSkin", Ids::ProductIsSkin(itemId)},
        {"isHoleFx", Ids::ProductIsHole(itemId)},
        {"isTrailFx", Ids::ProductIsTrail(itemId)},
        {"isNew", player && player->UserProducts->IsNewItem(itemId) && !(clubs && clubs->IsEquipped(itemId))}};
    data.AddData("rarity", static_cast<int>(item ? item->Config->Rarity : CustomizationItemRarity::common));
    ZOGameEvents::GameEventsSystem::TriggerGameEvent<item_equip_evt>(std::move(data));
}
