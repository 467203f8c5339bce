#include "rewards/match/MatchEarnings.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProgressionConfigurationHandlers.h"
#include "config/player/ProductIdsMapper.h"
#include "gameplay/match/MatchResults.h"

namespace {

std::shared_ptr<Earning> AwardOf(int level) {
    // The row of the level that was completed.
    const XpProgressionConfig* row = ConfigurationHandlers::Current().XpProgressionConfigs->progressDictionary.Find(level - 1);
    if (!row) return std::make_shared<Earning>();
    return row->SoftCurrencyAward > 0 ? std::make_shared<Earning>(ProductIdsMapper::SoftCurrency, row->SoftCurrencyAward)
                                      : std::make_shared<Earning>(ProductIdsMapper::HardCurrency, row->HardCurrencyAward);
}

}  // namespace

void MatchEarnings::TakeIn(MatchResultsData& results) {
    if (results.Prize) return;
    results.Prize = std::make_shared<Earning>(ProductIdsMapper::SoftCurrency, results.Winnings);
    if (!results.IsLevellingUp) return;
    for (int level = results.PrevLevel + 1; level <= results.NewLevel; level++) results.LevelAwards.push_back(AwardOf(level));
}

void MatchEarnings::Credit(const MatchResultsData& results) {
    if (results.Prize) results.Prize->Credit();
    for (const auto& award : results.LevelAwards) award->Credit();
}
