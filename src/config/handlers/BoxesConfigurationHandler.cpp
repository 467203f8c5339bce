/*
 * Fills the tables of boxes, timed boxes and odds entries from their sheets, and works out what
 * opening a timed box costs. Each sheet has a function that describes its columns, and
 * OnConfigFileProcessed runs these descriptions and replaces the tables as a whole. Pointers to
 * records of an earlier configuration don't survive that. The price also depends on the live game,
 * through the box owner and the general configuration.
 */
#include "config/handlers/BoxesConfigurationHandler.h"

#include <cmath>

#include "config/ConfigurationHandlers.h"
#include "config/RoomsAbove.h"
#include "config/document/Sheet.h"
#include "config/handlers/GeneralConfigHandler.h"

namespace {

// The timed sheet names the plain categories, which are mapped to their timed counterparts here.
// The tutorial category has none and stays as it is; whatever else comes in becomes common.
BoxCategory TimedCategory(BoxCategory category) {
    switch (category) {
        case BoxCategory::common: return BoxCategory::timedCommon;
        case BoxCategory::premium: return BoxCategory::timedPremium;
        case BoxCategory::vip: return BoxCategory::timedVip;
        case BoxCategory::tutorial: return BoxCategory::tutorial;
        default: return BoxCategory::common;
    }
}

Sheet<TimedBoxConfig> TimedBoxSheet() {
    return Sheet<TimedBoxConfig>("timedBagsList")
        .Column("id", &TimedBoxConfig::ID)
        .Column("itemsNumber", &TimedBoxConfig::ItemNumber)
        .Column("time", &TimedBoxConfig::TimeMax)
        .Column("priceType", &TimedBoxConfig::OpenPriceType)
        .Column("pricePerTime", &TimedBoxConfig::OpenPricePerTime)
        .Column("timePerPrice", &TimedBoxConfig::TimePerPrice)
        .Column("tierId", &TimedBoxConfig::TierId)
        .Column("coinsPrizeDesc", &TimedBoxConfig::coinsPrizeDesc)
        .Column("cardsPrizeDesc", &TimedBoxConfig::cardsPrizeDesc)
        .Column("cashPrizeDesc", &TimedBoxConfig::cashPrizeDesc)
        .Column("canGetPremium", &TimedBoxConfig::canGetPremium)
        .Column("canGetVip", &TimedBoxConfig::canGetVip)
        .Also([](const ConfigurationRow& row, TimedBoxConfig& box) { box.Category = TimedCategory(row.GetEnum<BoxCategory>("category")); });
}

Sheet<BoxConfig> BoxSheet() {
    return Sheet<BoxConfig>("bagsList")
        .Column("id", &BoxConfig::ID)
        .Column("itemsType", &BoxConfig::Category)
        .Column("itemsNumber", &BoxConfig::ItemsNumber)
        .Column("premiumCards", &BoxConfig::PremiumCards)
        .Column("vipCards", &BoxConfig::VipCards);
}

Sheet<OddsInfoEntryConfig> OddsInfoSheet() {
    return Sheet<OddsInfoEntryConfig>("oddsInfo")
        .Column("id", &OddsInfoEntryConfig::Id)
        .Column("link", &OddsInfoEntryConfig::Link)
        .Column("androidEnabled", &OddsInfoEntryConfig::Enabled);
}

}  // namespace

int TimedBoxConfig::MaxPriceToOpen() const {
    // Avoids the division by zero below; such a box costs nothing to open.
    if (TimePerPrice == 0) return 0;
    // Multiplied in 64 bits, since time times price can exceed an int, and multiplied before
    // dividing to lose less. The rest is dropped: time 3500, price 2 per 600 gives 7000 / 600 =
    // 11.
    const int64_t base = int64_t{TimeMax} * OpenPricePerTime / TimePerPrice;
    const IBoxOwner* boxes = RoomAbove<IBoxOwner>();
    // Without a box owner the full price applies.
    const bool spedUp = boxes && boxes->ChestSpeedUpActive();
    const float factor = spedUp ? ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue("chestSpeedupFactor", 0.5f) : 1;
    // Rounds up after the factor: 11 at a factor of 0.5 is 5.5 and costs 6.
    return static_cast<int>(std::ceil(factor * static_cast<float>(base)));
}

void BoxesConfigurationHandler::OnConfigFileProcessed() {
    boxesDictionary = BoxSheet().ReadTable(&BoxConfig::ID);
    timedBoxesDictionary = TimedBoxSheet().ReadTable(&TimedBoxConfig::ID);
}

void OddsConfigHandler::OnConfigFileProcessed() {
    entries = OddsInfoSheet().ReadTable(&OddsInfoEntryConfig::Id);
}

// An id without an entry counts as not enabled.
bool OddsConfigHandler::IsIDEnabled(std::string_view elementID) const {
    const OddsInfoEntryConfig* entry = GetOddsInfoConfig(elementID);
    return entry && entry->Enabled;
}
