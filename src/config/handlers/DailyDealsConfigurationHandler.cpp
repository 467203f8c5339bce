/*
 * Loads the texts and former prices of shop deals into a table keyed by the deal's text id, so an
 * offer can be matched to its row by that id.
 */
#include "config/handlers/DailyDealsConfigurationHandler.h"

#include "config/document/Sheet.h"

namespace {

Sheet<DailyDealConfigDataData> DailyDealSheet() {
    return Sheet<DailyDealConfigDataData>("newShopDeal")
        .Column("id", &DailyDealConfigDataData::ID)
        .Column("title_id", &DailyDealConfigDataData::TitleId)
        .Column("text_id", &DailyDealConfigDataData::TextId)
        .Column("old_cost", &DailyDealConfigDataData::OldCost);
}

}  // namespace

void DailyDealsConfigurationHandler::OnConfigFileProcessed() {
    extraProductsDictionary = DailyDealSheet().ReadTable(&DailyDealConfigDataData::ID);
}
