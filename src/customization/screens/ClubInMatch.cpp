#include "customization/screens/ClubInMatch.h"

#include "customization/clubs/ClubsManager.h"
#include "customization/screens/Views.h"

REGISTER(ClubInMatch) {
    FIELDS(gainPlate, tfGain);
}

void ClubInMatch::OnEnable() {
    Views::Show(gainPlate, false);
    const ::Club* club = Get<UIClubItem>()->GetClub();
    if (club && ClubsManager::Instance()->LevelInLastMatch(*club) < club->Level) Start(ShowGains());
}

void ClubInMatch::Tell(const std::string& stat) {
    if (tfGain) tfGain->SetKey(stat + "_gain");
    Views::Show(gainPlate, true);
}

Routine ClubInMatch::ShowGains() {
    constexpr float untilItHasCome = 0.5f;
    UIClubItem& card = *Get<UIClubItem>();
    const ::Club& club = *card.GetClub();
    const int before = ClubsManager::Instance()->LevelInLastMatch(club);
    ClubsManager::Instance()->ShownInMatch(club);
    card.StatGains.Once(this, &ClubInMatch::Tell);
    co_await Seconds(untilItHasCome);
    Routine gaining = card.GainStats(before);
    co_await gaining;
}
