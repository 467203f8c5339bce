#include "matchview/page/MatchPopups.h"

#include <algorithm>

#include "gameplay/aim/InputsManager.h"
#include "gameplay/match/Match.h"
#include "menu/doors/FriendRooms.h"
#include "net/GameStatus.h"
#include "net/login/OnGetUserInfo.h"
#include "presentation/audio/GameAudioManager.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIPausePopup, UIPopup) {
    METHODS(Signal_OnBtOptionsRelease, Signal_OnBtQuitRelease, Signal_OnBackRelease);
}

REGISTER(UIOptionsInGamePopup, UIPopup) {
    FIELDS(audioToggle);
    METHODS(Signal_OnBackRelease, Signal_OnAudioSwitch);
}

REGISTER(UIQuitPopupInGame, UIPopup) {
    FIELDS(tfDescription);
    METHODS(Signal_OnBtContinueRelease, Signal_OnBtQuitRelease);
}

// All of them

static void LetPlay(bool on) {
    if (Match* match = Match::Instance()) match->IsInPauseMenu = !on;
    if (InputsManager* input = InputsManager::Instance()) input->SetInputEnabled(on);
}

void MatchPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    LetPlay(false);
    if (AppStateManager* states = AppStateManager::Instance()) states->SetOverridingState(StateManager::State::In_Game, Step());
}

void MatchPopup::InvokeHideEnd() {
    const bool isFollowed = std::ranges::any_of(UIManager::Instance->GetAllActiveObjects(), [&](const Ref<UIObject>& screen) {
        return screen && screen.Get() != this && screen->IsShown() && screen.As<MatchPopup>();
    });
    if (!isFollowed) {
        LetPlay(true);
        if (AppStateManager* states = AppStateManager::Instance()) states->RemoveOverridingState();
    }
    UIPopup::InvokeHideEnd();
}

void MatchPopup::ReplaceBy(const char* screenClass) {
    UIManager::Instance->Hide(*this);
    UIManager::Instance->Show(screenClass);
}

// Pause

void UIPausePopup::Signal_OnBtOptionsRelease() {
    ReplaceBy("UIOptionsInGamePopup");
}
void UIPausePopup::Signal_OnBtQuitRelease() {
    ReplaceBy("UIQuitPopupInGame");
}
void UIPausePopup::Signal_OnBackRelease() {
    UIManager::Instance->Hide(*this);
}

// Options

void UIOptionsInGamePopup::InvokeShowStart() {
    MatchPopup::InvokeShowStart();
    if (const GameAudioManager* sounds = GameAudioManager::Instance.Get()) audioToggle->ShowOn(sounds->SoundsEnabled);
}

void UIOptionsInGamePopup::Signal_OnBackRelease() {
    if (!IsAnimating()) UIManager::Instance->Hide(*this);
}

void UIOptionsInGamePopup::Signal_OnAudioSwitch(bool) {
    GameAudioManager* sounds = GameAudioManager::Instance.Get();
    if (!sounds) return;
    if (sounds->SoundsEnabled)
        sounds->DisableSounds();
    else
        sounds->EnableSounds();
    GameSounds::Play("click");
}

// Quit

bool UIQuitPopupInGame::MayLeave() {
    const Match& match = *Match::Instance();
    const GolfPlayer& player = *match.ThePlayer;
    if (match.IsInShootoutHole() && player.ShotsCount() > 0) return false;
    return !(GameStatus::Is(GameStateTypes::PlayingRush) && player.IsInHole && player.HasCompletedAllHoles());
}

void UIQuitPopupInGame::InvokeShowStart() {
    MatchPopup::InvokeShowStart();
    const IFriendRooms* rooms = RoomAbove<IFriendRooms>();
    const bool isAlone = Match::Instance() && Match::Instance()->GetPlayers().empty();
    tfDescription->SetKey(!rooms || !rooms->HasRoom() ? "pausepopup_description"
                          : isAlone                   ? "pausepopup_description_alone"
                                                      : "pausepopup_description_friends");
}

void UIQuitPopupInGame::Signal_OnBtContinueRelease() {
    UIManager::Instance->Hide(*this);
}

void UIQuitPopupInGame::Signal_OnBtQuitRelease() {
    const bool leaves = MayLeave();
    UIManager::Instance->Hide(*this);
    if (!leaves) return;
    GameAborted.Raise();
    GameStatus::Instance()->QuitGame(true, false);
    OnGetUserInfo::SendPlayerInfoRequest();
}
