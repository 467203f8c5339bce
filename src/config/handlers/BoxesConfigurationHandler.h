#pragma once

#include <string>
#include <string_view>

#include "config/BoxCategory.h"
#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"

/// A box that opens at once.
struct BoxConfig {
    int ID = 0;
    BoxCategory Category = BoxCategory::common;
    int ItemsNumber = 0, PremiumCards = 0, VipCards = 0;
};

/// A box that takes time, or a price, to unlock.
struct TimedBoxConfig {
    int ID = 0;
    int ItemNumber = 0;
    BoxCategory Category = BoxCategory::common;
    int TimeMax = 0;  // seconds
    std::string OpenPriceType;
    int OpenPricePerTime = 0, TimePerPrice = 0;  // so much for each of so many seconds; none in 0 seconds
    int TierId = 0;
    std::string coinsPrizeDesc, cardsPrizeDesc, cashPrizeDesc;  // the most it can hold
    bool canGetPremium = false, canGetVip = false;

    /// What opening it costs while all of its time is left.
    int MaxPriceToOpen() const;
};

class BoxesConfigurationHandler final : public ConfigHandler {
public:
    RecordTable<int, BoxConfig> boxesDictionary;
    RecordTable<int, TimedBoxConfig> timedBoxesDictionary;

    void OnConfigFileProcessed() override;
    // Null when there is none.
    const BoxConfig* GetBoxConfig(int id) const { return boxesDictionary.Find(id); }
    const TimedBoxConfig* GetTimedBoxConfig(int id) const { return timedBoxesDictionary.Find(id); }
};

/// Where a screen tells the chances in boxes.
struct OddsInfoEntryConfig {
    std::string Id, Link;
    bool Enabled = false;
};

class OddsConfigHandler final : public ConfigHandler {
public:
    void OnConfigFileProcessed() override;
    const OddsInfoEntryConfig* GetOddsInfoConfig(std::string_view elementID) const { return entries.Find(elementID); }
    bool IsIDEnabled(std::string_view elementID) const;

private:
    RecordTable<std::string, OddsInfoEntryConfig> entries;
};
