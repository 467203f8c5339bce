/*
 * Reads the rings of the lucky-shot target and its sets of prizes into two tables keyed by id.
 * Rings are plain columns; a set of prizes is put together from three lists separated by commas.
 */
#include "config/handlers/LuckyShotConfigHandler.h"

#include "config/document/Sheet.h"
#include "engine/data/Numbers.h"

namespace {

using Disc = LuckyShotConfigHandler::LuckyShotDiscConfig;
using Prizes = LuckyShotConfigHandler::LuckyShotPrizeConfig;

// The lists belong together by position: types "coins,cash" with amounts "100,5" and icons "7,8"
// give coins 100 with icon 7 and cash 5 with icon 8.
void ReadPrizes(const ConfigurationRow& row, Prizes& set) {
    const std::vector<std::string> types = row.GetStringArray("PrizesType", ','), amounts = row.GetStringArray("PrizesAmount", ','),
                                   icons = row.GetStringArray("PrizesIconID", ',');
    // There must be exactly one amount for each type. Icons may be more, and those left over are
    // ignored.
    if (amounts.size() != types.size() || icons.size() < types.size()) throw BadCell("its lists of prizes differ in length");
    for (size_t i = 0; i < types.size(); i++) {
        // Both numbers are checked before either is stored, so PrizesList and IconIDs keep the
        // same length and an index fits both.
        const std::optional<int> amount = Numbers::ParseInt(amounts[i]), icon = Numbers::ParseInt(icons[i]);
        if (!amount || !icon) throw BadCell("a prize has an amount or a picture that is no number");
        set.PrizesList.emplace_back(types[i], *amount);
        set.IconIDs.push_back(*icon);
    }
}

Sheet<Disc> DiscSheet() {
    return Sheet<Disc>("luckyShotDiscs")
        .Column("DiscID", &Disc::DiscID)
        .Column("DiscInnerRadius", &Disc::DiscInnerRadius)
        .Column("DiscOuterRadius", &Disc::DiscOuterRadius)
        .Column("AdditionalOuterRadius", &Disc::AdditionalOuterRadius)
        .Column("DiscColor", &Disc::DiscColor);
}

Sheet<Prizes> PrizesSheet() {
    return Sheet<Prizes>("luckyShotPrizes")
        .Column("PrizeSetID", &Prizes::PrizeSetID)
        .Column("PrizeTag", &Prizes::PrizeTag)
        .Also(ReadPrizes);
}

}  // namespace

void LuckyShotConfigHandler::OnConfigFileProcessed() {
    discs = DiscSheet().ReadTable(&Disc::DiscID);
    prizes = PrizesSheet().ReadTable(&Prizes::PrizeSetID);
}
