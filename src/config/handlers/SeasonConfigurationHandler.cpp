/*
 * Reads the seasons and the ranks that they lead through, then links the two: a season gets
 * pointers to the ranks whose rankTable equals its RankId. The ranks themselves stay in one vector
 * of the handler, so seasons with the same RankId point to the same records. Those pointers hold
 * only as long as that vector is neither changed nor destroyed.
 */
#include "config/handlers/SeasonConfigurationHandler.h"

#include "config/document/Sheet.h"

namespace {

Sheet<SeasonProgressionConfigData> RankSheet() {
    return Sheet<SeasonProgressionConfigData>("seasonRankAdvanced")
        .Column("seasonRankId", &SeasonProgressionConfigData::rankTable)
        .Column("rank", &SeasonProgressionConfigData::rank)
        .Column("points", &SeasonProgressionConfigData::points)
        .Column("freePrize01", &SeasonProgressionConfigData::freePrizeId)
        .Column("freeAmount01", &SeasonProgressionConfigData::freePrizeAmount)
        .Column("freePrizeExclusive", &SeasonProgressionConfigData::freeExclusiveTag)
        .Column("premiumPrize01", &SeasonProgressionConfigData::premiumPrizeId)
        .Column("premiumAmount01", &SeasonProgressionConfigData::premiumPrizeAmount)
        .Column("premiumPrizeExclusive", &SeasonProgressionConfigData::premiumExclusiveTag)
        .Column("skipCost", &SeasonProgressionConfigData::SkipCost)
        .Also([](const ConfigurationRow& row, SeasonProgressionConfigData& rank) {
            // Only the exact text "YES" sets these flags; "yes" or an empty cell leaves them
            // false.
            rank.freePrizeInteresting = row.GetString("freePrizeInteresting") == "YES";
            rank.premiumPrizeInteresting = row.GetString("premiumPrizeInteresting") == "YES";
            rank.isMaxRank = row.GetString("isMaxRank") == "YES";
        });
}

/// A missing list is empty, not one empty tag.
std::vector<std::string> WithoutNothing(std::vector<std::string> tags) {
    // Only a list of exactly one empty tag is cleared. One such as "", "a" keeps its empty entry,
    // so the tags after it don't change their places.
    return tags == std::vector<std::string>{""} ? std::vector<std::string>() : tags;
}

Sheet<SeasonConfigData> SeasonSheet() {
    return Sheet<SeasonConfigData>("seasons", Gate::Range)
        .Column("id", &SeasonConfigData::ID)
        .Column("seasonRankId", &SeasonConfigData::RankId)
        .Column("seasonTitleTag", &SeasonConfigData::TitleTag)
        .Column("seasonDescriptionTag", &SeasonConfigData::DescriptionTag)
        .Column("seasonCompletedTag", &SeasonConfigData::CompletedTag)
        .Column("package", &SeasonConfigData::Package)
        .Column("incentivePassTriggers", &SeasonConfigData::IncentivePassTriggers)
        .Column("userLevelToUnlockFeature", &SeasonConfigData::UserLevelToUnlockFeature)
        .Column("timerBadgeTimeBeforeEnd", &SeasonConfigData::TimerBadgeTimeBeforeEnd)
        .Column("timerBadgeInterval", &SeasonConfigData::TimerBadgeInterval)
        .Also([](const ConfigurationRow& row, SeasonConfigData& season) {
            season.IncentivePassTags = WithoutNothing(row.GetStringArray("incentivePassTags", ','));
        });
}

}  // namespace

void SeasonConfigurationHandler::OnConfigFileProcessed() {
    seasons = SeasonSheet().ReadTable(&SeasonConfigData::ID);
    // Without seasons nothing would point to a rank, so that sheet isn't read at all.
    if (seasons.IsEmpty()) return;
    // All ranks have to be in place before the first pointer is taken, since a vector that grows
    // may move its elements and leave the pointers dangling.
    ranks = RankSheet().Read();
    // Ranks are added in the order in which they were read, and nothing sorts them. A place in
    // progression therefore matches the rank only if the sheet lists the ranks in that order.
    for (SeasonConfigData& season : seasons)
        for (const SeasonProgressionConfigData& rank : ranks)
            if (rank.rankTable == season.RankId) season.progression.push_back(&rank);
}

std::vector<const SeasonConfigData*> SeasonConfigurationHandler::GetSeasonDataByRankId(std::string_view rankId) const {
    // The pointers lead into the table of this handler and must not outlive it. The list is empty
    // when no season uses these ranks.
    std::vector<const SeasonConfigData*> found;
    for (const SeasonConfigData& season : seasons)
        if (season.RankId == rankId) found.push_back(&season);
    return found;
}
