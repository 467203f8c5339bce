#pragma once

#include <string>
#include <vector>

#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"

/// What one player level asks for and brings.
struct XpProgressionConfig {
    int ID = 0;
    int XpNeededForNextLevel = 0;
    int RankingId = 0;                                 // its rank title
    int SoftCurrencyAward = 0, HardCurrencyAward = 0;  // for completing the level
};

class XPProgressionConfigurationHandler final : public ConfigHandler {
public:
    RecordTable<int, XpProgressionConfig> progressDictionary;

    void OnConfigFileProcessed() override;
    /// The highest level; -1 without any.
    int GetMaxRank() const { return maxRank; }
    /// The title of a level, in the player's language. Levels beyond the table have that of its last row.
    std::string GetUserRank(int level) const;
    /// The text key of a title: "rank_07_tag".
    static std::string RankKey(int rankingId);

private:
    int maxRank = -1;
};

/// An achievement as designers wrote it. Lists have an entry for each of its levels.
struct AchievementConfig {
    struct Reward {
        int amount = 0;
        bool isHardCurrency = false;
    };

    int ID = 0;
    std::vector<std::string> AndroidID;  // its ids at the platform; empty for none
    bool hidden = false;
    std::string ActionType;  // the name of the events that it listens to
    std::string ActionData;  // the script that counts
    bool progressBar = false;
    std::string TagTitle, TagDesc;
    std::string icon;  // the name of a sprite
    std::vector<int> LevelIds, LevelObjectives;
    std::vector<Reward> AchiRewards;
    int UISortingOrder = 0;
    int minClientVersion = 0, maxClientVersion = 0;  // whoever shows achievements leaves out those of other versions
};

class AchievementsConfigurationHandler final : public ConfigHandler {
public:
    std::vector<AchievementConfig> achies;

    void OnConfigFileProcessed() override;
    const std::vector<AchievementConfig>& GetAchievementsList() const { return achies; }
};
