#include "flow/match/MatchStart.h"

#include <algorithm>

#include "analytics/GolfAnalytics.h"
#include "config/ConfigurationHandlers.h"
#include "config/TerrainType.h"
#include "config/handlers/HoleConfigHandler.h"
#include "config/player/CoreUserDetails.h"
#include "content/CourseContent.h"
#include "core/gameevents/AchievementEvent.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "engine/data/Log.h"
#include "engine/time/Clocks.h"
#include "flow/match/MatchExchanges.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/hazards/MovingObject.h"
#include "gameplay/match/Match.h"
#include "matchview/matchmaking/Matchmaking.h"
#include "matchview/matchmaking/UIMatchmaking.h"
#include "matchview/page/UIIngame.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "presentation/audio/GameAudioManager.h"
#include "ui/popups/UILoadingScreen.h"
#include "ui/screens/UIFader.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(MatchStart) {}

namespace {

constexpr size_t leastBallItems = 3;  // who brings fewer is dressed in what everybody owns
constexpr float startDelay = 0.2f;    // seconds, while the screen darkens
constexpr float revealing = 0.5f;
constexpr int longestCountdown = 20'000;  // milliseconds

/// Skin, trail and hole effect; a club for each of the first terrains.
void DressInDefaults(golf::customization_info& worn) {
    worn.ball_items = {0, 1000, 1500};
    for (int club : {500, 600, 700}) worn.clubs.push_back(club);
}

}  // namespace

// The message that forms the match

void MatchStart::TakeIn(const golf::game_starting& starting) {
    const bool isAmongFriends = !starting.game_metadata.OrDefault().room_pid.empty();
    // The player has left the queue while this was on its way: the server must not take an entry for it.
    if (!isAmongFriends && !UIManager::Instance->IsActiveInScene<UIMatchmaking>()) return OnLeaveGameQueue::Send();
    matchNumber++;
    GameStatus& game = *GameStatus::Instance();
    Match& match = *Match::Instance();
    match.GameEnded = match.WasAwayTooLong = false;
    game.IsStartedPlaying = true;
    game.HasMatchBegun = false;
    game.IsFriendMatch = isAmongFriends;
    match.IsEligibleForLeaderboardWinnings = starting.game_metadata.OrDefault().eligible_for_leaderboard_winnings;

    match.ClearPlayers();
    GolfNetworkManager& connection = *GolfNetworkManager::Instance();
    connection.ClientID = starting.player_match_id;
    connection.UpdateMAXRTT(static_cast<float>(starting.max_rtt));
    CustomizationDataHolder::ClearOpponentsData();
    // The player first: somebody else may have the id that was his in the last match.
    for (const bool isPlayer : {true, false})
        for (const golf::golf_player& player : starting.players)
            if ((player.id == connection.ClientID) == isPlayer) TakePlayer(player);
    if (auto* outfits = GolfOpponentsCustomizationManager::Instance()) outfits->OpponentDataArrived();
    CustomizationDataHolder::SetOpponentDataReady();

    match.SuddenDeath.Initialize(static_cast<float>(starting.sudden_death_time));
    match.SuddenDeath.Reset();
    match.RankManager = {};
    match.RankManager.Initialize();
    LoadCourse(starting);
    Start(GiveUpLater(matchNumber));
    GolfAnalytics::OnGameStartingReceived(starting);
    if (UIManager::Instance->IsActiveInScene<UIMatchmaking>())
        UIManager::Instance->Get<UIMatchmaking>()->OnPlayersReceived(starting.players);
}

void MatchStart::TakePlayer(const golf::golf_player& player) {
    const Match& match = *Match::Instance();
    if (player.id == GolfNetworkManager::Instance()->ClientID) {
        GolfPlayer& local = *match.ThePlayer;
        local.InitializeThePlayer(player.id, CoreUserDetails::BuildDisplayName(local.PlayerDisplayName()));
        local.CollectionsMultiplier = static_cast<float>(player.collections_multiplier);
        local.Level = player.level;
        local.StartPositionID = player.start_position - 1;
    } else if (match.GetPlayerById(player.id)) {
        Log::Error("The match has two participants with the id {}", player.id);
    } else {
        TakeOpponent(player);
    }
}

void MatchStart::TakeOpponent(golf::golf_player player) {
    player.display_name = CoreUserDetails::BuildDisplayName(player.display_name);
    Match::Instance()->AddPlayer(player);
    golf::customization_info worn = player.equipped_items.OrDefault();
    if (worn.ball_items.size() < leastBallItems) DressInDefaults(worn);
    CustomizationDataHolder::ReadOpponentDataFromServer(player.id, worn);
}

void MatchStart::LoadCourse(const golf::game_starting& starting) {
    Match& match = *Match::Instance();
    environment = starting.environment;
    holes = starting.holes_sequence;
    CourseChosen.Raise(environment, holes);
    match.EnvironmentId = environment;
    match.ShootoutHoleId = starting.shootout_hole;
    if (match.IsInMatchWithShootout()) holes.push_back(static_cast<int>(match.ShootoutHoleId));
    if (const EnvironmentConfig* land = ConfigurationHandlers::Current().HolesConfigs->GetEnvConfig(environment))
        match.CurrentSelectedTerrainType = land->ClubTerrainType;

    StageManager& stage = *StageManager::Instance();
    stage.AllHolesLoaded.Once(this, &MatchStart::OnAllHolesLoaded);
    stage.Load(environment, holes);
    stage.SetMirroredList(starting.mirrored_holes);
}

void MatchStart::OnAllHolesLoaded(bool success) {
    StageManager::Instance()->AllHolesLoaded.Remove(this, &MatchStart::OnAllHolesLoaded);
    if (success) OnFieldReady::Send();
}

/// The server turns away whoever isn't ready in time. When the player doesn't hear that either, a new session tells how things stand.
Routine MatchStart::GiveUpLater(int number) const {
    constexpr float longestWait = 60;  // seconds
    co_await RealSeconds(longestWait);
    if (!IsStill(number) || GameStatus::Instance()->HasMatchBegun) co_return;
    Log::Warning("The match that was formed {} seconds ago hasn't begun: a new session is asked for", longestWait);
    GolfNetworkManager::Instance()->RebootConnectionFromServer();
}

// The message that starts it

bool MatchStart::IsStill(int match) const {
    return match == matchNumber && GameStatus::Instance()->IsStartedPlaying;
}

void MatchStart::StartGameReceived(const golf::game_started& started) {
    GameStatus& game = *GameStatus::Instance();
    if (matchNumber == 0 || !game.IsStartedPlaying || game.HasMatchBegun || game.IsPlaying()) return;
    game.HasMatchBegun = true;
    Match& match = *Match::Instance();
    if (match.ShootoutData) {
        match.ShootoutData->rankInfo.clear();
        match.ShootoutData->playerQuitted.clear();
    }
    match.PlayerThatHaveLeft.clear();
    match.COUNTDOWN_DURATION_MS = static_cast<float>(std::clamp(started.countdown, 0, longestCountdown));
    UIManager::Instance->Fader->FadeIn(startDelay);
    const float syncWait = GolfNetworkManager::Instance()->GetSyncWaitTime();
    game.StartMatchTime = RealTime::Now() - syncWait;
    AchievementEvent.Raise("match_start", {{"tierNum", match.CurrentSelectedTierId},
                                           {"tierMode", static_cast<int>(game.SelectedGameplayType)},
                                           {"isFriendChallange", game.IsFriendMatch ? 1 : 0}});
    Start(BeginTogether(started, syncWait, matchNumber));
}

Routine MatchStart::BeginTogether(golf::game_started started, float syncWait, int number) {
    GameStatus& game = *GameStatus::Instance();
    while (game.IsFriendMatch && IsStill(number) && !CourseContent::AreLoaded(environment, holes)) co_await EndOfFrame();
    co_await Seconds(syncWait + startDelay);
    while (IsStill(number) && !StageManager::Instance()->HoleLoaded) co_await NextFrame();
    UIManager& screens = *UIManager::Instance;
    if (!IsStill(number)) {
        screens.Fader->ClearFade();
        co_return;
    }

    Match& match = *Match::Instance();
    match.CAMERA_INTRO_MORE_DISTANT = started.slow_countdown_active;
    screens.Hide<UIMatchmaking>();
    screens.Hide<UILoadingScreen>();
    screens.Fader->FadeOut(revealing);
    match.Clock.StartTime();
    GameAudioManager* sounds = GameAudioManager::Instance.Get();
    const bool soundsEnabled = sounds && std::exchange(sounds->SoundsEnabled, false);  // balls that are put on their places are silent
    game.ChangeState(game.SelectedGameplayType == GameplayTypes::standard ? GameStateTypes::PlayingStandard : GameStateTypes::PlayingRush);
    ChooseClub();
    if (MovingOBJManager* obstacles = MovingOBJManager::Instance()) obstacles->OnMatchStart(match.Clock);
    match.SuddenDeathTimerEnded = false;
    UIIngame& page = *screens.Show<UIIngame>();
    if (sounds) sounds->SoundsEnabled = soundsEnabled;
    page.StartCountdown(match.COUNTDOWN_DURATION_MS);
    AppStateManager::Change(StateManager::State::In_Game, "waitingCountdown");
}

void MatchStart::ChooseClub() {
    const TerrainType terrain = Match::Instance()->CurrentSelectedTerrainType;
    UIIngame& page = *UIManager::Instance->Get<UIIngame>();
    page.SetupClubInfo(terrain);
    const bool isNewTerrain = std::exchange(lastPlayedTerrainType, static_cast<int>(terrain)) != static_cast<int>(terrain);
    ClubsManager* clubs = ClubsManager::Instance();
    const Club* club = clubs ? clubs->GetEquippedClubForTerrainType(terrain) : nullptr;
    const bool isBetter = club && clubs->LevelInLastMatch(*club) < club->Level;
    const bool showsClub = (std::exchange(isFirstMatch, false) || isNewTerrain || isBetter) && !GameStatus::Instance()->IsInTutorial();
    page.SetShouldShowClub(showsClub);
    if (!showsClub) page.DisableClubInfo();
    if (clubs) clubs->UtilizeClub(terrain);
}
