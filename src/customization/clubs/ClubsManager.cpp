#include "customization/clubs/ClubsManager.h"

#include <algorithm>
#include <limits>

#include "config/ConfigurationHandlers.h"
#include "config/TerrainType.h"
#include "config/document/ConfigurationParser.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/EarlyChange.h"
#include "config/player/PlayerData.h"
#include "core/gameevents/AchievementEvent.h"
#include "core/gameevents/GolfGameEvents.h"
#include "customization/equipment/ItemEvents.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "engine/data/Log.h"
#include "gameplay/ball/ClubStatHandler.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "protocol/Message.h"
#include "protocol/Player.h"
#include "protocol/Shop.h"
#include "ui/popups/UIFeedbackMessage.h"

REGISTER(ClubsManager) {}

namespace {

constexpr int firstClub = 500;  // everybody has it

int DefaultClubId(TerrainType terrain) {
    switch (terrain) {
        case TerrainType::Sand: return 600;
        case TerrainType::Ice: return 700;
        case TerrainType::Jungle: return 812;
        case TerrainType::Cliffs: return 900;
        case TerrainType::Sakura: return 550;
        default: return firstClub;
    }
}

template <typename Map>
::Club* FindIn(const Map& map, int id) {
    auto found = map.find(id);
    return found == map.end() ? nullptr : found->second;
}

}  // namespace

void ClubsManager::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IClubOwner>(this);
    ServeRoomsBelow<IClubUpgrades>(this);
}

void ClubsManager::initialize() {
    equipped.clear();
    clubsById.clear();
    clubsByQuantityId.clear();
    clubs.clear();
    previousByTerrain.clear();
    unlockLevels.clear();
    configs = ConfigurationHandlers::Current().ClubConfigs;
    for (const ClubConfig& config : configs->ClubConfigs) {
        if (clubsById.contains(config.Id) || config.MinClientVersion > VersionMatrix::Current()) continue;
        ::Club& club = clubs.emplace_back(config);
        clubsById.emplace(config.Id, &club);
        if (!clubsByQuantityId.emplace(config.QuantityId, &club).second)
            Log::Error("club {}: another one has its cards {}", config.Id, config.QuantityId);
        unlockLevels.emplace(config.Terrain, config.LevelToUnlock);
    }
    fallback = Find(firstClub);
    if (fallback || clubs.empty()) return;
    Log::Error("there is no club {}, which stands in for every missing one", firstClub);
    fallback = &clubs.front();
}

::Club* ClubsManager::Find(int clubId) const {
    return FindIn(clubsById, clubId);
}

::Club* ClubsManager::GetClub(int clubId) {
    ::Club* club = Find(clubId);
    return club ? club : fallback;
}

::Club* ClubsManager::GetClubByQuantityId(int cardsId) {
    ::Club* club = FindIn(clubsByQuantityId, cardsId);
    return club ? club : fallback;
}

const ClubConfig* ClubsManager::GetClubConfig(int clubId) const {
    const ClubConfig* config = configs ? configs->GetClubConfig(clubId) : nullptr;
    return config || !fallback ? config : fallback->Config;
}

const ClubConfig* ClubsManager::GetUsableClubConfig(int clubId) const {
    const ::Club* club = Find(clubId);
    return club ? club->Config : fallback ? fallback->Config : nullptr;
}

template <typename Condition>
std::vector<::Club*> ClubsManager::All(Condition isMeant) {
    std::vector<::Club*> found;
    for (::Club& club : clubs)
        if (isMeant(club)) found.push_back(&club);
    return found;
}
std::vector<::Club*> ClubsManager::GetallClubForTerrainType(TerrainType terrain) {
    return All([&](const ::Club& club) { return club.Terrain() == terrain; });
}
std::vector<::Club*> ClubsManager::GetClubsByCategory(CustomizationItemRarity rarity) {
    return All([&](const ::Club& club) { return club.Config->Rarity == rarity; });
}
std::vector<::Club*> ClubsManager::GetCollectedClubsOfCategory(CustomizationItemRarity rarity) {
    return All([&](const ::Club& club) { return club.Config->Rarity == rarity && club.IsOwned(); });
}
int ClubsManager::GetCollectedClubsCount() const {
    return static_cast<int>(std::ranges::count_if(clubs, &::Club::IsOwned));
}

// The bag

::Club* ClubsManager::GetDefaultClubForTerrainType(TerrainType terrain) {
    return GetClub(DefaultClubId(terrain));
}

::Club* ClubsManager::GetEquippedClubForTerrainType(TerrainType terrain) {
    auto found = std::find_if(equipped.begin(), equipped.end(), [&](const ::Club* club) { return club->Terrain() == terrain; });
    return found == equipped.end() ? GetDefaultClubForTerrainType(terrain) : *found;
}

bool ClubsManager::IsEquipped(int clubId) const {
    const PlayerCustomizationDataManager* equipment = PlayerCustomizationDataManager::Instance();
    return equipment && equipment->IsEquipped(CustomizationSlotId::Clubs, clubId);
}

std::vector<int> ClubsManager::getEquippedClubs() const {
    std::vector<int> ids;
    for (const ::Club* club : equipped) ids.push_back(club->ID());
    return ids;
}

void ClubsManager::EquipClubInternal(int clubId, bool initPhase) {
    ::Club* club = Find(clubId);
    if (!club) return;
    if (!initPhase) ItemEvents::Equipped(clubId);
    auto place = std::find_if(equipped.begin(), equipped.end(), [&](const ::Club* other) { return other->Terrain() == club->Terrain(); });
    previousByTerrain[club->Terrain()] = place == equipped.end() ? clubId : (*place)->ID();
    if (place == equipped.end())
        equipped.push_back(club);
    else
        *place = club;
}

void ClubsManager::EquipClub(int clubId) {
    EquipClubInternal(clubId, false);
    UtilizeClub(TerrainType::Grass);
    if (PlayerCustomizationDataManager* equipment = PlayerCustomizationDataManager::Instance()) {
        equipment->Equip(CustomizationSlotId::Clubs, clubId);
        equipment->SynchServer();
    }
}

void ClubsManager::EquipClubs(const std::vector<int>& clubIds, bool initPhase) {
    PlayerCustomizationDataManager* equipment = PlayerCustomizationDataManager::Instance();
    for (int id : std::vector<int>(clubIds)) {  // the list may be the slot's own, which changes here
        EquipClubInternal(id, initPhase);
        if (equipment) equipment->Equip(CustomizationSlotId::Clubs, id);
    }
    UtilizeClub(TerrainType::Grass);
    if (equipment) equipment->SynchServer();
}

void ClubsManager::UnequipClub(int clubId) {
    const ClubConfig* club = GetClubConfig(clubId);
    if (!club) return;
    auto previous = previousByTerrain.find(club->Terrain);
    EquipClub(previous == previousByTerrain.end() ? DefaultClubId(club->Terrain) : previous->second);
}

// What the club does to a shot

void ClubsManager::UtilizeClub(TerrainType terrain) {
    auto found = std::find_if(equipped.begin(), equipped.end(), [&](const ::Club* club) { return club->Terrain() == terrain; });
    if (found != equipped.end()) SetStats((*found)->GetAccuracyLevel(), (*found)->GetPowerLevel(), (*found)->GetGuidelineLevel());
}

void ClubsManager::SetStatsForGoldenShot(const std::vector<int>& levels) {
    if (levels.size() >= 3)
        SetStats(levels[0], levels[1], levels[2]);
    else
        SetStats(1, 1, 1);
}

void ClubsManager::SetStats(int accuracy, int power, int guideline) {
    AccuracyLevel = accuracy;
    PowerLevel = power;
    GuidelineLevel = guideline;
    const Match* match = Match::Instance();
    if (!match || !match->ThePlayer) return;
    ClubStatHandler& hand = match->ThePlayer->PlayerClubStatHandler();
    hand.SetClubConfig(ClubStatType::Accuracy, accuracy - 1);
    hand.SetClubConfig(ClubStatType::Power, power - 1);
    hand.SetClubConfig(ClubStatType::Guideline, guideline - 1);
}

// Where clubs may be played

int ClubsManager::GetTierlevelLockForTType(TerrainType terrain) const {
    auto found = unlockLevels.find(terrain);
    return found == unlockLevels.end() ? std::numeric_limits<int>::max() : found->second;
}

bool ClubsManager::IsUnlockedAtLevel(TerrainType terrain, int playerLevel) const {
    const int unlockLevel = GetTierlevelLockForTType(terrain);
    switch (terrain) {
        case TerrainType::Grass: return true;
        case TerrainType::Sand:
        case TerrainType::Ice:
        case TerrainType::Jungle: return playerLevel >= unlockLevel;
        case TerrainType::Cliffs:
        case TerrainType::Sakura: return playerLevel >= unlockLevel || unlockLevel == 0;
        default: return false;
    }
}

bool ClubsManager::IsClubTypeUnlocked(TerrainType terrain) const {
    const PlayerData* player = PlayerData::Instance();
    if (IsUnlockedAtLevel(terrain, player ? player->ActivityDetails->Level() : 0)) return true;
    // Everybody has one card of the default club.
    return std::any_of(clubs.begin(), clubs.end(), [&](const ::Club& club) {
        return club.Terrain() == terrain && club.Quantity > (club.ID() == DefaultClubId(terrain) ? 1 : 0);
    });
}

bool ClubsManager::IsTierUnlocked(const std::vector<golf::tier_status>& tiers, TerrainType terrain) {
    const auto& known = ConfigurationHandlers::Current().TiersConfigs->TiersConfigByID;
    return std::ranges::any_of(tiers, [&](const golf::tier_status& tier) {
        const TierConfig* config = known.Find(static_cast<int>(tier.id));
        return config && config->TerrainType == terrain && tier.status != golf::tier_status::locked;
    });
}

// Cards and levels

void ClubsManager::UpdateClubQuantity(int clubId, int level, int cards) {
    ::Club* club = Find(clubId);
    if (!club) return Log::Warning("cards came for club {}, which isn't there", clubId);
    club->PrevQuantity = std::exchange(club->Quantity, cards);
    club->Level = level;
    ClubChanged(*club);
}

void ClubsManager::UpdateClubQuantityByQuantityId(int cardsId, int cards) {
    const ::Club* club = FindIn(clubsByQuantityId, cardsId);
    if (!club) return Log::Warning("there is no club with cards {}", cardsId);
    UpdateClubQuantity(club->ID(), cards > 0 ? std::max(club->Level, 1) : club->Level, cards);
}

void ClubsManager::ClubChanged(::Club& club) {
    OnClubDataUpdate.Raise(club);
    if (INewItemsBadge* badge = RoomAbove<INewItemsBadge>()) badge->UpdateUpgradeCount();
}

int ClubsManager::GetPossibleClubsUpgradeCount() const {
    return static_cast<int>(std::count_if(clubs.begin(), clubs.end(), [](const ::Club& club) { return club.CanLevelUp(); }));
}

IClubOwner::Club ClubsManager::FindClub(int clubId) const {
    const ::Club* club = Find(clubId);
    return club ? IClubOwner::Club{clubId, club->Config->QuantityId, club->Level} : IClubOwner::Club();
}

IClubOwner::Club ClubsManager::FindClubByCards(int cardsId) const {
    const ::Club* club = FindIn(clubsByQuantityId, cardsId);
    return club ? IClubOwner::Club{club->ID(), cardsId, club->Level} : IClubOwner::Club();
}

// Upgrades

bool ClubsManager::IsUpgrading(int clubId) const {
    const auto asked = upgrades.find(clubId);
    return asked != upgrades.end() && asked->second.IsAwaited();
}

bool ClubsManager::WaitingUpdateData() const {
    return std::ranges::any_of(upgrades, [](const auto& upgrade) { return upgrade.second.IsAwaited(); });
}

int ClubsManager::GemsForUpgrade(const ::Club& club) const {
    return configs->GetGemsQuantityForUpgrade(club.Level + 1, club.Config->Rarity);
}

bool ClubsManager::SendUpgradeItem(::Club& club) {
    const int id = club.ID();
    if (IsUpgrading(id)) return false;
    const EarlyChange gems(CostData::HardCurrency, GemsForUpgrade(club));
    golf::req request = golf::Message<golf::req::upgrade_product>({id, 1});
    upgrades[id] = Question::Ask<golf::req::upgrade_product_result>(std::move(request), this, [=, this](const auto& answer) {
        const auto* made = answer.Success();
        if (!made || made->purchase_id != std::to_string(id)) {
            if (answer) UIFeedbackMessage::Say("feedback_error");  // a lost link is told by itself
            return ClubChanged(*GetClub(id));
        }
        gems.Settle();
        Upgrade(*GetClub(id));
    });
    return true;
}

void ClubsManager::Upgrade(::Club& club) {
    CurrenciesData& balances = *PlayerData::Instance()->CurrenciesData;
    const int price = club.UpgradeCost();
    if (club.CostsHardCurrency())
        balances.SpendHardCurrency(price, true);
    else
        balances.SpendSoftCurrency(price, true);
    levelsBeforeUpgrades.try_emplace(club.ID(), club.Level);
    club.Level++;
    TellOfUpgrade(club);
}

int ClubsManager::LevelInLastMatch(const ::Club& club) const {
    const auto before = levelsBeforeUpgrades.find(club.ID());
    return before == levelsBeforeUpgrades.end() ? club.Level : before->second;
}

void ClubsManager::TellOfUpgrade(::Club& club) {
    const int rarity = static_cast<int>(club.Config->Rarity);
    Upgraded.Raise(club);
    AchievementEvent.Raise("item_upgrade", {{"itemID", club.ID()},
                                            {"itemType", 0},
                                            {"itemLevel", club.Level},
                                            {"itemRarity", rarity},
                                            {"itemCollectedCount", GetClubsUpgradeCountByCategory(club.Config->Rarity)}});
    ClubChanged(club);
    ZOGameEvents::GameEventTriggerData data{
        {"itemId", club.ID()}, {"isClub", 1}, {"level", club.Level}, {"maxed", club.Level >= club.MaxLevel()}};
    data.AddData("rarity", rarity);
    ZOGameEvents::GameEventsSystem::TriggerGameEvent<item_upgrade_evt>(std::move(data));
}

int ClubsManager::GetClubsUpgradeCountByCategory(CustomizationItemRarity rarity) const {
    int count = 0;
    for (const ::Club& club : clubs)
        if (club.Config->Rarity == rarity && club.IsOwned()) count += std::max(club.Level - 1, 0);
    return count;
}

int ClubsManager::GetPossibleClubsUpgradeCountByTerrain(TerrainType terrain) const {
    const PlayerData* player = PlayerData::Instance();
    int count = 0;
    for (const ::Club& club : clubs)
        if (club.Terrain() == terrain) count += club.CanLevelUp() + (player && player->UserProducts->IsNewItem(club.ID()));
    return count;
}
