#pragma once

#include <array>
#include <string>
#include <vector>

#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"

/// How much of the way the guideline shows, by the place of the tier (from 1) and the guideline level of the club.
class GuidelineFeaturesConfigurationHandler final : public ConfigHandler {
public:
    struct GuidelineFeatureByTierRange {
        int TierMin = 0, TierMax = 0;
        std::array<float, 5> Factors{};
    };
    int MinPlayerLevel = 0;  // below it the guideline is never shortened

    void OnConfigFileProcessed() override;
    /// Null when no range holds the tier.
    const GuidelineFeatureByTierRange* GetGuidelineFeatureByTier(int tierScrollerIndex) const;

private:
    std::vector<GuidelineFeatureByTierRange> ranges;
};

/// How far shots go astray, by the place of the tier (from 1).
class AccuracyFeaturesConfigurationHandler final : public ConfigHandler {
public:
    struct AccuracyFeatureByTierRange {
        int TierMin = 0, TierMax = 0;
        float RandomMin = 0, RandomMax = 0;
    };
    int MinPlayerLevel = 0;  // below it shots go where they are aimed

    void OnConfigFileProcessed() override;
    /// The last range for a tier that none holds; null only without ranges.
    const AccuracyFeatureByTierRange* GetAccuracyFeatureByTier(int tierId) const;

private:
    std::vector<AccuracyFeatureByTierRange> ranges;
};

struct BallPowerConfig {
    int ID = 0;
    int Quantity = 0;
    std::string DisplayName;  // a text key
};

class BallPowersConfigsHandler final : public ConfigHandler {
public:
    RecordTable<int, BallPowerConfig> powersConfigByID;

    void OnConfigFileProcessed() override;
    /// Null when there is no such power.
    const BallPowerConfig* GetBallPowerConfig(int id) const { return powersConfigByID.Find(id); }
    std::vector<BallPowerConfig> AllBallPowerList() const { return {powersConfigByID.begin(), powersConfigByID.end()}; }
};
