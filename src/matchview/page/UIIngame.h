#pragma once

#include <cstdint>

#include "customization/screens/UIClubItem.h"
#include "gameplay/match/MatchResults.h"
#include "matchview/page/IngameCountdown.h"
#include "matchview/page/PlayerScores.h"
#include "matchview/page/SuddenDeathBox.h"
#include "matchview/page/UIIngameRank.h"
#include "net/GolfNetworkManager.h"
#include "ui/screens/UIObject.h"

enum class TerrainType;

/// What stands over a match: countdown, places and strokes, the ranking, the last seconds, the way to the pause.
///
/// The match's start shows it and calls StartCountdown for the first hole. From then on it listens to Match by itself.
class UIIngame final : public UIPage {
public:
    Ref<SceneObject> ContentGo;  // all that is there during play, and gone in a countdown
    Ref<IngameCountdown> countdown;
    Ref<SuddenDeathBox> suddenDeath;

    Ref<SceneObject> ScoreGO, ScoreClassicGO, ScoreRushGO, RankGO, TapPromptGO, pauseBtn;
    Ref<UIPlayerScoreClassic> playerScoreClassic;
    Ref<UIPlayerScoreRush> playerScoreRush;
    Ref<UIIngameRank> IngameRank;
    Ref<Text> GameModeLabel;
    Ref<SceneObject> HoleGO;
    Ref<Text> HoleLabel;  // "2/3"
    Ref<SceneObject> ConnectionObject;
    Ref<Text> ConnectionLabel;

    // The club that the match is played with
    Ref<SceneObject> ClubInfo;
    Ref<UIClubItem> UIClub;
    Ref<ClipPlayer> UIClubAnimation;
    Ref<Text> LevelLabel;
    float FadeOutDelay = 1;  // seconds after the first shot

    bool IsContenGOVisible = true;

    /// Milliseconds, as the server says.
    void StartCountdown(float duration);
    void StartShootoutCountdown();

    void SetupClubInfo(TerrainType terrain);
    void SetShouldShowClub(bool canShow) { ShouldShowClub = canShow; }
    void DisableClubInfo();

    /// For good: the player has found the ranking.
    void DisableTapPrompt();

    void Signal_OnBtExitRelease();
    void OnBackButton() override { Signal_OnBtExitRelease(); }

    void InvokeShowStart() override;
    void InvokeHideStart() override;
    void InvokeHideEnd() override;
    void OnFrame() override;
    void OnPause(bool paused) override;

private:
    static constexpr const char* TAP_PROMPT_PP = "_tap_prompt_";

    void Listen();
    void ShowMode();
    void ShowHole();
    void SetupTapPrompt();
    void HideContentForCountdown();
    void OnCountdownEnded();

    void OnHoleOpened();
    void OnFadeForLoadingNextHole();
    void OnPlayerScored();
    void OnShootoutChanged();
    void OnPlayerLeft(const PlayerLeftInfo& player);
    void OnBeginHoleReached();
    void OnShot();
    void OnShootoutShot(std::uint32_t) { pauseBtn->SetActive(false); }
    void OnShootoutCompleted(std::uint32_t);
    Routine HideClub();

    void OnConnectionStateChange(GolfNetworkManager::ConnectionEvaluatorState state);
    void OnPingWarning(int unanswered);
    void OnPingReceived() { ConnectionObject->SetActive(false); }

    bool ShouldShowClub = false;
    double lastApplicationPauseTime = -1;  // native seconds
};
