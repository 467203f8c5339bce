#include "analytics/GolfAnalytics.h"

#include "analytics/attribution/GolfAdjust.h"
#include "analytics/attribution/GolfFirebase.h"
#include "analytics/reports/MatchReports.h"
#include "analytics/reports/SessionReports.h"
#include "analytics/reports/TutorialReports.h"
#include "gameplay/match/Match.h"
#include "protocol/Match.h"

void GolfAnalytics::OnSessionStateReceived() {
    if (SessionReports* session = SessionReports::Instance()) session->OnSessionStateReceived();
    if (GolfFirebase* platform = GolfFirebase::Instance()) platform->OnSessionStateReceived();
}

void GolfAnalytics::OnGameStartingReceived(const golf::game_starting& starting) {
    if (MatchReports* matches = MatchReports::Instance()) matches->OnGameStarting(starting.match_id, starting.mirrored_holes);
}

void GolfAnalytics::OnGameEnded() {
    const std::optional<MatchResultsData>& results = Match::Instance()->LastMatchResults;
    if (TutorialReports* tutorial = TutorialReports::Instance()) tutorial->OnGameEnded(results && results->PlayerRank == 1);
    if (MatchReports* matches = MatchReports::Instance()) matches->OnGameEnded();
    if (GolfAdjust* campaigns = GolfAdjust::Instance()) campaigns->OnMatchPlayed();
}

void GolfAnalytics::OnTutorialStateBegun(const std::string& chapter) {
    if (TutorialReports* tutorial = TutorialReports::Instance()) tutorial->OnTutorialStateBegun(chapter);
}

void GolfAnalytics::OnWrongShot() {
    if (TutorialReports* tutorial = TutorialReports::Instance()) tutorial->OnWrongShot();
}

void GolfAnalytics::OnTutorialStateDone() {
    if (TutorialReports* tutorial = TutorialReports::Instance()) tutorial->OnTutorialStateDone();
}

void GolfAnalytics::OnTutorialsEnded() {
    if (GolfAdjust* campaigns = GolfAdjust::Instance()) campaigns->OnTutorialCompleted();
}
