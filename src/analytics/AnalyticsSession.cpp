#include "analytics/AnalyticsSession.h"

#include "analytics/attribution/GolfAdjust.h"
#include "analytics/attribution/GolfFirebase.h"
#include "analytics/reports/MatchReports.h"
#include "analytics/reports/SessionReports.h"
#include "analytics/reports/TutorialReports.h"
#include "gameplay/match/Match.h"
#include "protocol/Match.h"

void AnalyticsSession::Start() {
    if (SessionReports* session = SessionReports::Instance()) session->OnSessionStateReceived();
    if (GolfFirebase* platform = GolfFirebase::Instance()) platform->OnSessionStateReceived();
}

void AnalyticsSession::OnGameStarting(const golf::game_starting& starting) {
    if (MatchReports* matches = MatchReports::Instance()) matches->OnGameStarting(starting.match_id, starting.mirrored_holes);
}

void AnalyticsSession::OnGameEnded() {
    const std::optional<MatchResultsData>& results = Match::Instance()->LastMatchResults;
    if (TutorialReports* tutorial = TutorialReports::Instance()) tutorial->OnGameEnded(results && results->PlayerRank == 1);
    if (MatchReports* matches = MatchReports::Instance()) matches->OnGameEnded();
    if (GolfAdjust* campaigns = GolfAdjust::Instance()) campaigns->OnMatchPlayed();
}

void AnalyticsSession::OnTutorialBegun(const std::string& chapter) {
    if (TutorialReports* tutorial = TutorialReports::Instance()) tutorial->OnChapterBegun(chapter);
}

void AnalyticsSession::OnTutorialShotMissed() {
    if (TutorialReports* tutorial = TutorialReports::Instance()) tutorial->OnShotMissed();
}

void AnalyticsSession::OnTutorialDone() {
    if (TutorialReports* tutorial = TutorialReports::Instance()) tutorial->OnChapterDone();
}

void AnalyticsSession::OnTutorialsEnded() {
    if (GolfAdjust* campaigns = GolfAdjust::Instance()) campaigns->OnTutorialCompleted();
}
