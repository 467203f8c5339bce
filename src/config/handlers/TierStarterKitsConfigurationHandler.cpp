#include "config/handlers/TierStarterKitsConfigurationHandler.h"

#include "config/GolfABTests.h"
#include "config/document/Sheet.h"

namespace {

Sheet<TierStarterKitsData> TierStarterKitsSheet() {
    return Sheet<TierStarterKitsData>("starterKits", Gate::Range)
        .Column("id", &TierStarterKitsData::ID)
        .Column("package", &TierStarterKitsData::Package)
        .Column("levelMax", &TierStarterKitsData::LevelMax)
        .Column("duration", &TierStarterKitsData::Duration)
        .Column("triggerMatches", &TierStarterKitsData::TriggerMatches, Name(AbTests::starterkits))
        .Column("freeTickets", &TierStarterKitsData::FreeTicketsAmount)
        .Column("clubsAmount", &TierStarterKitsData::ClubsAmount)
        .Column("noTimer", &TierStarterKitsData::WithoutTimer)
        .Column("showPopupHeaderGold", &TierStarterKitsData::ShowPopupHeaderGold);
}

}  // namespace

std::vector<int> TierStarterKitsData::GetTriggerMatches() const {
    return TriggerMatches.GetGroupValues(GolfABTests::GetGroupForAbTest(AbTests::starterkits));
}

void TierStarterKitsConfigurationHandler::OnConfigFileProcessed() {
    StarterKitsByID = TierStarterKitsSheet().ReadTable(&TierStarterKitsData::ID);
}

const TierStarterKitsData* TierStarterKitsConfigurationHandler::GetStarterKitsData(int starterKitId) const {
    const TierStarterKitsData* kit = StarterKitsByID.Find(starterKitId);
    if (!kit) Log::Error("Error requesting starter kit config for id {}", starterKitId);
    return kit;
}
