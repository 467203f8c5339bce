/*
 * Follows the player from the matchmaking screen to the end of a match and reports the wait, the
 * match and the shootout. Entering the screen clears the data of both, OnGameStarting fills in the
 * match, and leaving the screen reports the wait. The match id is therefore part of that report
 * only if the game starts before the screen is left. Holes are collected while the match runs, and
 * OnGameEnded sends the summary.
 */
#include "analytics/reports/MatchReports.h"

#include <algorithm>

#include "analytics/GolfHalvern.h"
#include "analytics/UIStateDetector.h"
#include "analytics/reports/ReportValues.h"
#include "config/TerrainType.h"
#include "config/player/PlayerData.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "engine/data/Utf8.h"
#include "engine/time/Clocks.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/match/Match.h"
#include "gameplay/state/TerrainTypeUtil.h"
#include "menu/doors/FriendRooms.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"

REGISTER(MatchReports) {}

namespace {

// The name by which UIStateDetector knows the screen; both handlers compare with it exactly.
constexpr const char* waitingScreen = "Matchmaking";

Json ClubsUsed() {
    Json used = Json::List();
    for (TerrainType terrain : AllValues<TerrainType>()) {
        const Club& club = *ClubsManager::Instance()->GetEquippedClubForTerrainType(terrain);
        if (club.Terrain() == terrain)  // otherwise none is made for it, and another one serves
            used.Add(Json::Object({{"terrain_type", TerrainTypeUtil::GetAnalyticsTag(terrain)}, {"club_used", club.ID()}}));
    }
    return used;
}

Json ClubsLevels() {
    Json levels = Json::List();
    for (int id : ClubsManager::Instance()->getEquippedClubs())
        levels.Add(Json::Object({{"club_used", id}, {"clubs_levels", ClubsManager::Instance()->GetClub(id)->Level}}));
    return levels;
}

/// 0 for none.
int WornByBall(int itemType) {
    const CharacterCustomizationHandler* ball =
        PlayerCustomizationDataManager::Instance()->GetCustomizationHandlerForSlot(CustomizationSlotId::BallItems);
    // Without a handler for the slot the ball counts as wearing nothing. If several things of a
    // type are worn, the first is told.
    const auto worn = ball ? ball->GetEquippedItemsOfType(itemType) : std::vector<const CustomizationItemData*>();
    return worn.empty() ? 0 : worn.front()->ID();
}

// Modes other than these two give an empty text.
const char* ModeName() {
    const GameplayTypes mode = GameStatus::Instance()->SelectedGameplayType;
    return mode == GameplayTypes::standard ? "Classic" : mode == GameplayTypes::rush ? "Rush" : "";
}

}  // namespace

void MatchReports::OnStart() {
    UIStateDetector::Instance()->Entered.Add(this, &MatchReports::OnScreenEntered);
    UIStateDetector::Instance()->Left.Add(this, &MatchReports::OnScreenLeft);
    UIMatchmaking::Ended.Add(this, &MatchReports::OnWaitEnded);
    StageManager::Instance()->CurrentHoleAssigned.Add(this, &MatchReports::OnNextHoleAssigned);
    Match::Instance()->ResultsChanged.Add(this, &MatchReports::ReportShootout);
}

// The wait

void MatchReports::OnScreenEntered(const std::string& name) {
    if (name == waitingScreen) OnMatchMakingStart();
}

// Clearing `match` as well keeps ReportShootout silent until the next game starts, because it
// needs a match id.
void MatchReports::OnMatchMakingStart() {
    matchmaking = {.startTime = NativeTime::Now(), .Placement = UIStateDetector::PreviousPage()};
    match = {};
}

void MatchReports::OnScreenLeft(const std::string& name) {
    if (name == waitingScreen) OnMatchMakingEnd();
}

void MatchReports::OnWaitEnded(UIMatchmaking::End how) {
    // Only the first end counts: a timeout that comes after the player went back changes nothing.
    if (!matchmaking.CurrentResult) matchmaking.CurrentResult = how;
}

void MatchReports::OnMatchMakingEnd() {
    const IFriendRooms* rooms = RoomAbove<IFriendRooms>();
    const bool isTimeout = matchmaking.CurrentResult == UIMatchmaking::End::Timeout;
    // No recorded end means success, and each end other than a timeout is told as "back_button".
    GolfHalvern::Report("match_making_result", Json::Object({{"duration", Rounded(NativeTime::Now() - matchmaking.startTime)},
                                                             {"game_mode", ModeName()},
                                                             {"game_tier", Match::Instance()->CurrentSelectedTierId},
                                                             {"is_challenge", rooms && rooms->HasRoom()},
                                                             {"match_id", matchmaking.MatchId},
                                                             {"placement", matchmaking.Placement},
                                                             {"player_level", PlayerData::Instance()->ActivityDetails->Level()},
                                                             {"result", !matchmaking.CurrentResult ? "success"
                                                                        : isTimeout                ? "time_out"
                                                                                                   : "back_button"}}));
}

// The match

void MatchReports::OnGameStarting(const std::string& matchId, const std::vector<bool>& mirroredHoles) {
    // The wait keeps the first id it gets, whereas `match` is replaced each time. That also
    // empties the holes and allows a new shootout report.
    if (matchmaking.MatchId.empty()) matchmaking.MatchId = matchId;
    match = {.MatchId = matchId, .MirroredHoles = mirroredHoles};
}

void MatchReports::OnNextHoleAssigned(bool success) {
    const Hole* hole = success ? Match::Instance()->ThePlayer->CurrentHole() : nullptr;
    // A failed assignment or a missing hole adds nothing, so the list can be shorter than the
    // course.
    if (hole) match.Holes.push_back(Utf8::Lower(hole->ObjectName()));
}

void MatchReports::OnGameEnded() {
    ReportMatch();
    // Catches results that were there without a report so far; the flag in `match` prevents a
    // second one.
    ReportShootout();
}

void MatchReports::ReportMatch() const {
    Json event = Json::Object({{"clubs_levels", ClubsLevels()},
                               {"clubs_used", ClubsUsed()},
                               {"effect_used", WornByBall(6)},
                               {"match_id", match.MatchId},
                               {"rtt_avg", Rounded(GolfNetworkManager::Instance()->GetRTTLERP())},
                               {"trail_used", WornByBall(5)},
                               {"udp", false}});
    Json mirrored = Json::List();
    // Holes and flags belong together by position, and the shorter list sets the end: two holes
    // with three flags give two entries. Each entry has the hole's name as its key.
    for (size_t i = 0; i < std::min(match.Holes.size(), match.MirroredHoles.size()); i++)
        mirrored.Add(Json::Object({{match.Holes[i], Json(bool(match.MirroredHoles[i]))}}));
    // Without flags the field is left out, which the table allows.
    if (!match.MirroredHoles.empty()) event.Set("mirrored_holes", std::move(mirrored));
    GolfHalvern::Report("client_match", event);
}

/// Once for each match, as soon as the server has said how the player did.
void MatchReports::ReportShootout() {
    const Match& played = *Match::Instance();
    // Called on each change of the results, so it has to return quietly until everything is there.
    if (match.isShootoutTold || match.MatchId.empty() || !played.LastMatchResults) return;
    const auto& rows = played.LastMatchResults->Ranks;
    const auto own = std::ranges::find(rows, played.ThePlayer, &PlayerInRankData::Player);
    // Returning before the flag is set lets a later change try again, once the player's own row is
    // there and his shootout is done.
    if (own == rows.end() || own->shootoutStatus != GolfPlayer::ShootoutStatus::shootout_done) return;
    match.isShootoutTold = true;
    // The table wants `hole_id` as a text, hence the conversion.
    GolfHalvern::Report("shootout", Json::Object({{"distance", own->shootoutFlagDist},
                                                  {"hole_id", std::to_string(played.ShootoutHoleId)},
                                                  {"match_id", match.MatchId},
                                                  {"result", own->shootoutPosition}}));
}
