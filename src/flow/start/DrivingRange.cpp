#include "flow/start/DrivingRange.h"

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/document/ConfigurationParser.h"
#include "config/handlers/HoleConfigHandler.h"
#include "config/texts/LocalizationManager.h"
#include "customization/CustomizationSession.h"
#include "customization/clubs/ClubsManager.h"
#include "engine/data/Log.h"
#include "gameplay/GameplaySession.h"
#include "gameplay/aim/ShotTools.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/hazards/MovingObject.h"
#include "gameplay/match/Match.h"
#include "net/GameStatus.h"
#include "presentation/effects/TempFxPlayer.h"

REGISTER(DrivingRange) {}

bool DrivingRange::Open(const std::string& holeName, int copiesOfShots) {
    copies = copiesOfShots;
    ConfigurationManager::ParseJSONStatic();
    VersionMatrix::Rebuild();
    ConfigurationHandlers::Current().InitializeHandlers();
    LocalizationManager::Instance()->ReloadTexts();
    const HoleConfigHandler& holes = *ConfigurationHandlers::Current().HolesConfigs;
    const HoleConfig* hole = holes.GetHoleConfigBySceneName(holeName);
    if (!hole) {
        Log::Error("No course is called {}", holeName);
        return false;
    }
    Scenes::LoadNow("main", Scenes::Mode::Additive);
    Object().Add<TempFxPlayer>();

    Start(TeeUp(hole->EnvironemntId, hole->ID));
    return true;
}

Routine DrivingRange::TeeUp(int environment, int hole) {
    co_await NextFrame();  // the managers begin without a course
    Match& match = *Match::Instance();
    if (const EnvironmentConfig* land = ConfigurationHandlers::Current().HolesConfigs->GetEnvConfig(environment))
        match.CurrentSelectedTerrainType = land->ClubTerrainType;
    match.IsToldToServer = false;
    CustomizationSession::InitializeClubs();
    ClubsManager::Instance()->UtilizeClub(match.CurrentSelectedTerrainType);
    GameplaySession::InitializeThePlayer("");
    GameStatus::Instance()->SelectedGameplayType = GameplayTypes::practice;
    StageManager::Instance()->AllHolesLoaded.Once(this, &DrivingRange::OnAllHolesLoaded);
    StageManager::Instance()->Load(environment, {hole});
}

void DrivingRange::OnAllHolesLoaded(bool success) {
    if (!success) return;
    Match& match = *Match::Instance();
    match.Clock.StartTime();
    GameStatus::Instance()->ChangeState(GameStateTypes::PlayingTutorial);
    MovingOBJManager::Instance()->OnMatchStart(match.Clock);
    SceneObject& player = match.ThePlayer->Object();
    player.Add<DebugMeasureDistanceByShotPower>();
    if (copies > 0) {
        CloneSelf& shots = player.Add<CloneSelf>();
        shots.NumberOfClones = copies;
        shots.CloneThis();
    }
    isOpen = true;
    Log::Info("The ball lies on the tee");
}
