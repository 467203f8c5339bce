#pragma once

#include "config/handlers/ClubConfigurationHandler.h"
#include "config/player/CurrenciesData.h"

enum class TerrainType;
class Sprite;

/// One club of the player: its cards and the level that they paid for.
struct Club {
    const ClubConfig* Config = nullptr;
    int PrevQuantity = 0, Quantity = 0;  // cards, before the last change and now
    int Level = 0;                       // 0 while the player doesn't own it

    explicit Club(const ClubConfig& config) : Config(&config) {}
    int ID() const { return Config->Id; }
    TerrainType Terrain() const { return Config->Terrain; }

    bool IsOwned() const { return Quantity > 0; }
    bool CanLevelUp() const { return Level >= 1 && Level < getLevelFromQuantity(); }
    int MaxLevel() const { return static_cast<int>(Config->LevelValues.size()); }
    int getLevelFromQuantity() const;
    /// Cards on the bar, and how many fill it.
    int getQuantity(bool usePrev) const;
    int getQuantityForTheNextLevel(int extra = 0) const;

    // Stat levels, from 1. The extra is added to the club's level.
    int GetAccuracyLevel(int extra = 0) const;
    int GetPowerLevel(int extra = 0) const;
    int GetGuidelineLevel(int extra = 0) const;

    int UpgradeCost() const;
    bool CostsHardCurrency() const;
    /// Null while its model isn't there.
    Sprite* GetClubIconForUi() const;
    float GetUISortingValue() const;
};
