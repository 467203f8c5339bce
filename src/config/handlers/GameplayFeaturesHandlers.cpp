/*
 * Loads the tier ranges for the guideline and for shot accuracy, and the list of ball powers. Both
 * range handlers take their minimum player level from the first row of the same sheet that holds
 * their ranges, and both search with FindRange. They differ when no range fits: the guideline
 * lookup gives null, the accuracy lookup falls back to the last range.
 */
#include "config/handlers/GameplayFeaturesHandlers.h"

#include <algorithm>

#include "config/document/Sheet.h"

namespace {

using Guideline = GuidelineFeaturesConfigurationHandler::GuidelineFeatureByTierRange;
using Accuracy = AccuracyFeaturesConfigurationHandler::AccuracyFeatureByTierRange;

/// Stands in the first row alone.
int ReadMinPlayerLevel(const char* sheet) {
    // An empty sheet gives level 0.
    const ConfigurationParser::Rows rows = ConfigurationParser::GetList(sheet);
    return rows.empty() ? 0 : rows[0]->GetInt("MinPlayerLevel");
}

// Both ends belong to the range, and the first match in sheet order wins: with ranges 1 to 3 and 3
// to 5, tier 3 gets the first. The result points into the vector, so it lasts only as long as the
// vector is left unchanged.
template <typename Range>
const Range* FindRange(const std::vector<Range>& ranges, int tier) {
    auto found =
        std::find_if(ranges.begin(), ranges.end(), [&](const Range& range) { return range.TierMin <= tier && tier <= range.TierMax; });
    return found == ranges.end() ? nullptr : &*found;
}

Sheet<Guideline> GuidelineSheet() {
    return Sheet<Guideline>("guidelineFeatures")
        .Column("TierMin", &Guideline::TierMin)
        .Column("TierMax", &Guideline::TierMax)
        .Also([](const ConfigurationRow& row, Guideline& range) {
            // Columns count from 1 and the array from 0, so "Factor1" lands in Factors[0] and
            // "Factor5" in Factors[4]. A larger array would need more columns in the sheet.
            for (size_t i = 0; i < range.Factors.size(); i++) range.Factors[i] = row.GetFloat("Factor" + std::to_string(i + 1));
        });
}

Sheet<Accuracy> AccuracySheet() {
    return Sheet<Accuracy>("accuracyFeatures")
        .Column("TierMin", &Accuracy::TierMin)
        .Column("TierMax", &Accuracy::TierMax)
        .Column("RandomMin", &Accuracy::RandomMin)
        .Column("RandomMax", &Accuracy::RandomMax);
}

Sheet<BallPowerConfig> BallPowerSheet() {
    return Sheet<BallPowerConfig>("perksList").Column("id", &BallPowerConfig::ID).Column("name", &BallPowerConfig::DisplayName);
}

}  // namespace

void GuidelineFeaturesConfigurationHandler::OnConfigFileProcessed() {
    MinPlayerLevel = ReadMinPlayerLevel("guidelineFeatures");
    ranges = GuidelineSheet().Read();
}

const Guideline* GuidelineFeaturesConfigurationHandler::GetGuidelineFeatureByTier(int tierScrollerIndex) const {
    return FindRange(ranges, tierScrollerIndex);
}

void AccuracyFeaturesConfigurationHandler::OnConfigFileProcessed() {
    MinPlayerLevel = ReadMinPlayerLevel("accuracyFeatures");
    ranges = AccuracySheet().Read();
}

const Accuracy* AccuracyFeaturesConfigurationHandler::GetAccuracyFeatureByTier(int tierId) const {
    const Accuracy* range = FindRange(ranges, tierId);
    // With ranges 1 to 3 and 4 to 6, tier 9 gets 4 to 6, but so does tier 0, because the fallback
    // doesn't look at which side the tier lies on.
    return range || ranges.empty() ? range : &ranges.back();
}

void BallPowersConfigsHandler::OnConfigFileProcessed() {
    powersConfigByID = BallPowerSheet().ReadTable(&BallPowerConfig::ID);
}
