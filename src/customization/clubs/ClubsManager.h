#pragma once

#include <deque>
#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

#include "config/RoomsAbove.h"
#include "core/scene/Manager.h"
#include "customization/clubs/Club.h"
#include "menu/doors/ClubUpgrades.h"
#include "net/Question.h"

enum class TerrainType;

namespace golf {
struct tier_status;
}

/// The player's clubs, and the one in the bag for each terrain.
class ClubsManager final : public Manager<ClubsManager>, public IClubOwner, public IClubUpgrades {
public:
    Event<::Club&> OnClubDataUpdate;  // cards, level or stats
    Event<::Club&> Upgraded;

    void initialize();

    // Upgrades. The gems that one brings are shown from the tap on.
    /// False when this club's upgrade is under way already.
    bool SendUpgradeItem(::Club& club);
    int GemsForUpgrade(const ::Club& club) const;
    /// Asked for, and the answer is awaited.
    bool IsUpgrading(int clubId) const;
    bool WaitingUpdateData() const;  // of any club
    /// Upgrades that were made on clubs of this rarity.
    int GetClubsUpgradeCountByCategory(CustomizationItemRarity rarity) const;
    int GetPossibleClubsUpgradeCountByTerrain(TerrainType terrain) const;
    /// The club's level when a match showed it last: lower than its present one when it has been upgraded since.
    int LevelInLastMatch(const ::Club& club) const;
    void ShownInMatch(const ::Club& club) { levelsBeforeUpgrades.erase(club.ID()); }

    // Never null after that: an unknown id gives the first club of all.
    ::Club* GetClub(int clubId);
    ::Club* GetClubByQuantityId(int cardsId);
    /// Null before initialize(). The usable ones are those that this version of the game may show.
    const ClubConfig* GetClubConfig(int clubId) const;
    const ClubConfig* GetUsableClubConfig(int clubId) const;
    const std::deque<::Club>& GetClubList() const { return clubs; }
    std::vector<::Club*> GetallClubForTerrainType(TerrainType terrain);
    std::vector<::Club*> GetClubsByCategory(CustomizationItemRarity rarity);
    // Those that the player has cards of
    std::vector<::Club*> GetCollectedClubsOfCategory(CustomizationItemRarity rarity);
    int GetCollectedClubsCount() const;

    ::Club* GetEquippedClubForTerrainType(TerrainType terrain);
    ::Club* GetDefaultClubForTerrainType(TerrainType terrain);
    bool IsEquipped(int clubId) const;
    void EquipClub(int clubId) override;
    void EquipClubs(const std::vector<int>& clubIds, bool initPhase);
    void UnequipClub(int clubId);
    std::vector<int> getEquippedClubs() const;

    /// The match plays with the club for this terrain.
    void UtilizeClub(TerrainType terrain);
    int AccuracyLevel = 0, PowerLevel = 0, GuidelineLevel = 0;  // that it plays with now
    void SetStatsForGoldenShot(const std::vector<int>& levels);

    /// For the local player, who may also have won cards early.
    bool IsClubTypeUnlocked(TerrainType terrain) const;
    bool IsUnlockedAtLevel(TerrainType terrain, int playerLevel) const;
    int GetTierlevelLockForTType(TerrainType terrain) const;
    /// One of these tiers is played on the terrain and open.
    static bool IsTierUnlocked(const std::vector<golf::tier_status>& tiers, TerrainType terrain);

    // For rooms below
    IClubOwner::Club FindClub(int clubId) const override;
    IClubOwner::Club FindClubByCards(int cardsId) const override;
    void UpdateClubQuantity(int clubId, int level, int cards) override;
    /// The first card brings the club.
    void UpdateClubQuantityByQuantityId(int cardsId, int cards);
    int GetPossibleClubsUpgradeCount() const override;

    void OnWake() override;

private:
    void ClubChanged(::Club& club);
    void Upgrade(::Club& club);
    void TellOfUpgrade(::Club& club);

    ::Club* Find(int clubId) const;
    template <typename Condition>
    std::vector<::Club*> All(Condition isMeant);
    /// Into the bag, and nothing else.
    void EquipClubInternal(int clubId, bool initPhase);
    void SetStats(int accuracy, int power, int guideline);

    std::shared_ptr<const ClubConfigurationHandler> configs;  // that the clubs were made from
    std::deque<::Club> clubs;                                 // in the order of the sheet
    std::unordered_map<int, ::Club*> clubsById, clubsByQuantityId;
    ::Club* fallback = nullptr;     // in place of every club that isn't there
    std::vector<::Club*> equipped;  // one for each terrain, in the order in which the terrains got their first
    std::map<TerrainType, int> previousByTerrain, unlockLevels;
    std::map<int, Question> upgrades;         // asked for last, by club
    std::map<int, int> levelsBeforeUpgrades;  // of those that no match has shown since
};
