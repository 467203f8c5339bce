#include "config/handlers/TiersConfigurationHandler.h"
#include "core/gameevents/AchievementEvent.h"
#include "flow/states/GameState.h"
#include "gameplay/hazards/MovingObject.h"
#include "gameplay/match/Match.h"
#include "matchview/camera/CameraManager.h"
#include "menu/doors/FriendRooms.h"
#include "presentation/PresentationSession.h"
#include "presentation/stage/Elements3D.h"
#include "ui/screens/UIManager.h"

namespace {

void SendEndMatchAchievementEvent(const MatchResultsData& results) {
    AchievementEvent.Raise("match_end", {{"win", results.WonGame ? 1 : 0},
                                         {"tierNum", results.TierCfg ? results.TierCfg->ID : 0},
                                         {"tierMode", static_cast<int>(results.GamePlayType)},
                                         {"isFriendChallange", GameStatus::Instance()->IsFriendMatch ? 1 : 0},
                                         {"rank", results.PlayerRank},
                                         {"xpWon", results.XpEarned},
                                         {"winnings", results.Winnings}});
}

}  // namespace

void GameStateReward::OnEnter() {
    UIManager& screens = *UIManager::Instance;
    for (const char* ofMatch : {"UIPausePopup", "UIOptionsInGamePopup", "UIQuitPopupInGame"}) screens.Hide(ofMatch);
    IFriendRooms* rooms = RoomAbove<IFriendRooms>();
    if (!rooms || !rooms->ShowResults()) screens.Show("UIRewardPage");
    screens.HideAll<UIFlyer>();
    PresentationSession::FadeInMenuMusic(1.5f);
    if (Elements3D* stage = Elements3D::Instance()) stage->OnPlayingEnter();
    if (CameraManager* camera = CameraManager::Instance()) camera->SetGameplayCameraEnabled(false);
    if (const Match* match = Match::Instance(); match && match->LastMatchResults) SendEndMatchAchievementEvent(*match->LastMatchResults);
}

void GameStateReward::OnExit() {
    if (IFriendRooms* rooms = RoomAbove<IFriendRooms>()) rooms->ClearLastMatchResults();
    GameStatus::Instance()->IsStartedPlaying = false;
    if (MovingOBJManager* obstacles = MovingOBJManager::Instance()) obstacles->OnMatchEnded();
}
