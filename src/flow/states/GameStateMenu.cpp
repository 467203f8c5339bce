#include "engine/physics/Physics.h"
#include "flow/game/GameManager.h"
#include "flow/match/StageDownloadHelper.h"
#include "flow/states/GameState.h"
#include "presentation/PresentationSession.h"
#include "social/SocialSession.h"
#include "ui/screens/UIManager.h"

void GameStateMenu::OnEnter() {
    Physics::SetSimulating(false);
    StageDownloadHelper::DownloadBundlesInBackground();
    UIManager& screens = *UIManager::Instance;
    for (const char* ofMatch : {"UIPausePopup", "UIOptionsInGamePopup", "UIQuitPopupInGame"}) screens.Hide(ofMatch);
    screens.HideAll<UIFlyer>();
    PresentationSession::FadeInMenuMusic(1);
    screens.Hide("UIMatchmaking");
    GameManager::Instance()->OpenFirstPage();
    SocialSession::ResumeNotices();
}

void GameStateMenu::OnExit() {
    UIManager& screens = *UIManager::Instance;
    screens.HideAll<UIPage>();
    for (const char* ofMenu : {"UIFooter", "UIHeader", "UIMatchmaking"}) screens.Hide(ofMenu);
}
