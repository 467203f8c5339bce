/*
 * Reads the rings and, from the same sheet, how likely each one is for a bot level, then picks a
 * ring for a random number. The lists by level point into ringsConfigs, so that table is filled
 * first and must stay unchanged while they are in use.
 */
#include "config/handlers/ShootoutRingsHandler.h"

#include "config/document/Sheet.h"

namespace {

Sheet<ShootoutRing> ShootoutRingSheet() {
    return Sheet<ShootoutRing>("shootoutRings")
        .Column("id", &ShootoutRing::Id)
        .Column("min", &ShootoutRing::Min)
        .Column("max", &ShootoutRing::Max);
}

}  // namespace

void ShootoutRingsHandler::OnConfigFileProcessed() {
    ringsConfigs = ShootoutRingSheet().ReadTable(&ShootoutRing::Id);

    for (BotLevel level : AllValues<BotLevel>()) {
        if (level == BotLevel::impossible) continue;
        std::vector<ShootoutRingWithChance>& rings = ringsConfigsByLevel[level];
        // The chance columns are named after the levels, hence one pass for each level. Rows with
        // a chance below 1 are left out.
        for (const auto& row : ConfigurationParser::GetList("shootoutRings"))
            if (const int chance = row->GetInt(Name(level)); chance >= 1) rings.push_back({ringsConfigs.Find(row->GetInt("id")), chance});
    }
}

const std::vector<ShootoutRingWithChance>* ShootoutRingsHandler::GetShootoutList(BotLevel level) const {
    auto found = ringsConfigsByLevel.find(level);
    return found == ringsConfigsByLevel.end() ? nullptr : &found->second;
}

const ShootoutRing* ShootoutRingsHandler::GetShootoutRing(BotLevel level, int random) const {
    const std::vector<ShootoutRingWithChance>* rings = GetShootoutList(level);
    // Replaces only a missing list; a level whose list is empty gets null in the end.
    if (!rings) rings = GetShootoutList(BotLevel::hard);
    if (!rings) return nullptr;
    // Chances are summed until they reach the number: with 10, 30 and 60, a 25 passes 10 and stops
    // at 40, the second ring.
    int64_t reached = 0;
    for (const ShootoutRingWithChance& entry : *rings)
        if ((reached += entry.Chance) >= random) return entry.ring;
    return nullptr;
}
