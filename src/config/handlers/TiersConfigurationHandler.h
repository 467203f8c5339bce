#pragma once

#include <string>
#include <vector>

#include "config/BundleDownloadRule.h"
#include "config/GameplayTypes.h"
#include "config/document/ConfigurationABTestValue.h"
#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"
#include "engine/math/Color.h"

enum class TerrainType;

/// A course that players choose before a match: what it costs, what it brings, who may enter and how its card looks.
struct TierConfig {
    int ID = 0;
    std::string DisplayName;  // its texts: "<name>_title"
    int ScrollIdx = 0;        // place among the cards
    int TierType = 1;
    int Environment = 0;
    ::TerrainType TerrainType{};          // Grass
    std::vector<int> UnlockDifficulties;  // wins that each step asks for
    BundleDownloadRule package = BundleDownloadRule::Local;
    std::vector<int> RewardXpWin;  // by finishing place
    GameplayTypes GameplayType = GameplayTypes::none;
    std::string PackageName;  // content pack of the pictures
    Color BgColor, BgBoxColor, ImgStrokeColor, FontShadowColor, BgBarColor;
    bool HasBgGradient = false;
    Color BgGradientStartColor, BgGradientEndColor;
    std::string InternalTierLogoSpriteName, InternalTierSnapSpriteName;
    int LevelLock = 0;  // player level that opens it
    int FreeTicketId = 0;
    int StarterKitId = 0;
    bool AvailableForChallenge = false, isComingSoonInChallenge = false;  // in rooms with friends

    /// What entering costs this player, in coins.
    int GetFee() const;
    /// What a place brings this player; rank 0 is the winner. 0 for places without a prize.
    int GetPrize(int rank) const;
    int PrizesCount() const { return static_cast<int>(prizes.size()); }
    /// The number of players online that the card shows; stays the same for half a minute.
    int GetTierDisplayPopulation() const;
    std::string GetTierName() const;
    bool IsProLevel() const { return DisplayName.find("pro") != std::string::npos; }

    // Read through the functions above.
    int fee = 0;
    ConfigurationABTestValue abTestFees, abTestPrizes;
    std::vector<int> prizes;
    std::vector<int> PopulationThresholds, PopulationRandomPlusPerc;
    std::vector<float> PopulationMultipliers;

    // Carried for tools and reports.
    int Taxes = 0, MatchDuration = 0, MaxPlayer = 0;
    std::string AmbienceSoundName;
    float AmbienceSoundVolume = 0.3f, BloomThreshold = 0, BloomIntensity = 0;
    bool PlayerLightEnabled = false;

private:
    int ShownFor(int realPopulation) const;

    mutable double lastPopulationTime = -1;
    mutable int lastPopulationValue = -1;
};

class TiersConfigurationHandler final : public ConfigHandler {
public:
    RecordTable<int, TierConfig> TiersConfigByID;

    void OnConfigFileProcessed() override;
    /// Null when there is no such tier.
    const TierConfig* GetTierConfig(int id) const { return TiersConfigByID.Find(id); }
};
