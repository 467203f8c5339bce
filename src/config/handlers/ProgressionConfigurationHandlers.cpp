/*
 * Fills the handlers for achievements and player levels from their two sheets. A sheet description
 * ties plain columns straight to fields, while ReadOddColumns puts together what a single column
 * can't give: text keys, the platform ids and the prizes with their currencies. Levels go into a
 * table by id, from which titles are looked up later; achievements stay a plain list.
 */
#include "config/handlers/ProgressionConfigurationHandlers.h"

#include <algorithm>

#include "config/document/CellText.h"
#include "config/document/Sheet.h"
#include "core/text/Translation.h"
#include "engine/data/Numbers.h"
#include "engine/data/Utf8.h"

namespace {

/// "X" is the id of the first level, "2:X" that of the third.
std::vector<std::string> ReadPlatformIds(const ConfigurationRow& row, size_t levels) {
    // With three levels, "X,2:Z" gives "X", "" and "Z". An entry drops out without a word when it
    // is empty, has more than one colon, or names a level that is no number or out of range. When
    // two entries name the same level, the later one stays.
    std::vector<std::string> ids(levels);
    for (const std::string& entry : row.GetStringArray("idAndroid", ',')) {
        const std::vector<std::string> parts = CellText::Split(entry, ':');
        if (entry.empty() || parts.size() > 2) continue;
        const std::optional<int> level = parts.size() == 1 ? 0 : Numbers::ParseInt(parts[0]);
        if (level && *level >= 0 && *level < static_cast<int>(levels)) ids[*level] = parts.back();
    }
    return ids;
}

// Case and surrounding blanks don't matter. Any other word, an empty one included, makes the prize
// soft currency.
bool IsHard(const std::string& word) {
    return Utf8::EqualIgnoringCase(Utf8::Trimmed(word), "hard");
}

void ReadOddColumns(const ConfigurationRow& row, AchievementConfig& achievement) {
    const std::string tag = row.GetString("localizationTag");
    achievement.TagTitle = tag + "_title";
    achievement.TagDesc = tag + "_desc";
    // LevelIds sets the size, so its column must have been read by now; with no levels every
    // platform id would be out of range.
    achievement.AndroidID = ReadPlatformIds(row, achievement.LevelIds.size());

    // The last currency also counts for all further prizes.
    const std::vector<std::string> currencies = row.GetStringArray("prizeCurrencies", ',');
    // The number of prizes taken so far is the index of the currency: prizes "10,20,30" with
    // "soft,hard" become soft, hard, hard. This needs at least one currency entry, because size()
    // - 1 wraps around on an empty list.
    for (int amount : row.GetIntArray("prizes", ','))
        achievement.AchiRewards.push_back({amount, IsHard(currencies[std::min(achievement.AchiRewards.size(), currencies.size() - 1)])});
}

Sheet<AchievementConfig> AchievementSheet() {
    return Sheet<AchievementConfig>("achievementsList")
        .Column("id", &AchievementConfig::ID)
        .Column("hidden", &AchievementConfig::hidden)
        .Column("actionType", &AchievementConfig::ActionType)
        .Column("actionData", &AchievementConfig::ActionData)
        .Column("progressBar", &AchievementConfig::progressBar)
        .Column("icon", &AchievementConfig::icon)
        .Column("levelIds", &AchievementConfig::LevelIds)
        .Column("levelObjectives", &AchievementConfig::LevelObjectives)
        .Column("sortingOrder", &AchievementConfig::UISortingOrder)
        .Column("minVersion", &AchievementConfig::minClientVersion)
        .Column("maxVersion", &AchievementConfig::maxClientVersion)
        .Also(ReadOddColumns);
}

Sheet<XpProgressionConfig> XpProgressionSheet() {
    return Sheet<XpProgressionConfig>("xpProgressionList")
        .Column("id", &XpProgressionConfig::ID)
        .Column("xpNeeded", &XpProgressionConfig::XpNeededForNextLevel)
        .Column("rankingID", &XpProgressionConfig::RankingId)
        .Column("softCurrencyAward", &XpProgressionConfig::SoftCurrencyAward)
        .Column("hardCurrencyAward", &XpProgressionConfig::HardCurrencyAward);
}

}  // namespace

void XPProgressionConfigurationHandler::OnConfigFileProcessed() {
    progressDictionary = XpProgressionSheet().ReadTable(&XpProgressionConfig::ID);
    for (const XpProgressionConfig& level : progressDictionary) maxRank = std::max(maxRank, level.ID);
}

std::string XPProgressionConfigurationHandler::GetUserRank(int level) const {
    // Clamps by the number of rows, so the ids have to run from 1 without gaps. With 50 rows,
    // level 60 is looked up as 50 and level 0 as 1. An empty table also looks for 1, finds nothing
    // and gives an empty title.
    const int known = std::max(std::min(level, static_cast<int>(progressDictionary.Count())), 1);
    const XpProgressionConfig* row = progressDictionary.Find(known);
    return row ? Translation::Text(RankKey(row->RankingId)) : std::string();
}

std::string XPProgressionConfigurationHandler::RankKey(int rankingId) {
    return "rank_" + Numbers::Padded(rankingId, 2) + "_tag";
}

void AchievementsConfigurationHandler::OnConfigFileProcessed() {
    achies = AchievementSheet().Read();
}
