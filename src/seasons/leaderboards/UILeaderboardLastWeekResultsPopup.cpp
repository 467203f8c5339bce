#include "seasons/leaderboards/UILeaderboardLastWeekResultsPopup.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/player/PlayerData.h"
#include "engine/data/Numbers.h"
#include "seasons/leaderboards/LeaderboardsManager.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UILeaderboardLastWeekResultsPopup, UIPopup) {
    FIELDS(list, emblem, ScrollSection, NoResultsGo);
}

void UILeaderboardLastWeekResultsPopup::Open(LeaderboardCategories category) {
    auto& popup = *UIManager::Instance->Get<UILeaderboardLastWeekResultsPopup>();
    popup.leaderboardCategory = category;
    UIManager::Instance->Show(popup);
}

void UILeaderboardLastWeekResultsPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    AppStateManager::ChangeMinor("LastWeekResultPopup");
    const PlayerData& player = *PlayerData::Instance();
    const LeaderboardsManager& boards = *LeaderboardsManager::Instance();
    std::optional<LeaderboardsManager::LastWeek> week;
    if (boards.TimeToNextCompetition() >= 0) week = boards.GetCompetitionResult(Board::Of(leaderboardCategory));
    Board::Entries entries = week ? std::move(week->topPlayers) : Board::Entries();

    constexpr unsigned lastShown = 100;
    const auto isOwn = [&](const golf::leaderboard_entry& entry) { return entry.user_id == player.Id(); };
    std::erase_if(entries, [&](const golf::leaderboard_entry& entry) { return entry.rank > lastShown && !isOwn(entry); });
    const auto found = std::ranges::find_if(entries, isOwn);
    std::optional<golf::leaderboard_entry> own;
    if (found != entries.end()) own = *found;

    const std::string place = week ? week->place : "";
    const int league = ConfigurationHandlers::Current().LeaderboardsConfigs->GetLeagueIdFromLevel(player.ActivityDetails->Level());
    emblem->Show(leaderboardCategory, Numbers::ParseInt(place).value_or(league),
                 place.empty() ? player.ActivityDetails->CountryCode : place);
    NoResultsGo->SetActive(entries.empty());
    ScrollSection->SetActive(!entries.empty());
    list->Show({entries.begin(), entries.end()}, own, boards.GetScoreTypeByLeaderboardCategory(leaderboardCategory));
}

void UILeaderboardLastWeekResultsPopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    AppStateManager::StepBack();
}
