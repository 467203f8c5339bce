#include "matchview/page/SuddenDeathBox.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/time/Clocks.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/match/Match.h"
#include "matchview/page/Flyers.h"
#include "net/GameStatus.h"
#include "ui/GameSounds.h"
#include "ui/popups/UIFlyersRequestsManager.h"

REGISTER(SuddenDeathBox) {
    FIELDS(SuddenDeathGo, SuddenDeathTimerGo, SuddenDeathTextGo, SuddenDeathTimerText, SuddenDeathText, SuddenDeathAnim);
}

bool SuddenDeathBox::IsLocalPlayerDone() {
    const Match& match = *Match::Instance();
    return match.IsInShootoutHole() ? match.ThePlayer->ShotsCount() > 0 : match.ThePlayer->IsInHole;
}

bool SuddenDeathBox::IsEveryoneDone() {
    const Match& match = *Match::Instance();
    if (match.GameEnded) return true;
    if (!match.IsInShootoutHole())
        return std::ranges::all_of(match.GetPlayers(), [](const Ref<GolfPlayer>& player) { return !player || player->IsInHole; });
    return match.ShootoutData && std::ranges::all_of(match.ShootoutData->rankInfo, [&](const ShootoutRankInfo& info) {
               const GolfPlayer* player = match.GetPlayerById(info.PlayerId);
               return !player || player->HasCompletedShootout();
           });
}

/// The match's page knows what a pause costs.
void SuddenDeathBox::OnPause(bool) {
    lastStep = RealTime::Now();
}

/// On the real clock, as the server counts: the frames' own time leaves out what a hitch took.
void SuddenDeathBox::Step() {
    const double now = RealTime::Now();
    const float seconds = static_cast<float>(now - std::exchange(lastStep, now));
    SuddenDeath& clock = Match::Instance()->SuddenDeath;
    if (SuddenDeathGo->IsActiveSelf() != clock.IsShown()) {
        SuddenDeathGo->SetActive(clock.IsShown());
        suddenDeathCursor = 0;
        SuddenDeathAnim->Reset();
    }
    if (!clock.IsShown()) return;
    if (IsLocalPlayerDone() && IsEveryoneDone()) clock.Hide();
    if (clock.Advance(seconds))
        TimeIsUp();
    else if (clock.TimeLeft() > 0)
        ShowTime(clock.TimeLeft());
}

void SuddenDeathBox::ShowTime(float timeLeft) {
    constexpr int countedFrom = 11, heardFrom = 3;
    const bool isCounted = timeLeft <= countedFrom;
    const int seconds = static_cast<int>(std::floor(timeLeft));
    SuddenDeathTimerGo->SetActive(isCounted);
    SuddenDeathTextGo->SetActive(!isCounted);
    if (!isCounted || IsLocalPlayerDone()) ShowText();
    if (!isCounted || seconds <= 0 || seconds == suddenDeathCursor) return;
    suddenDeathCursor = seconds;
    SuddenDeathTimerText->SetText(std::to_string(seconds));
    SuddenDeathAnim->Restart();
    if (!IsLocalPlayerDone() && seconds <= heardFrom) GameSounds::Play("time_counter", 0.6f);
}

/// For those who wait; who still plays has other things to look at.
void SuddenDeathBox::ShowText() {
    const Match& match = *Match::Instance();
    const bool isPlaying = !IsLocalPlayerDone() || (match.IsInShootoutHole() && !match.ThePlayer->HasCompletedShootout());
    if (isPlaying)
        SuddenDeathText->SetText("");
    else
        SuddenDeathText->SetKey("sudden_death_desc");
}

void SuddenDeathBox::TimeIsUp() const {
    GameSounds::Play("times_over", 0.6f);
    if (GameStatus::Is(GameStateTypes::PlayingStandard))
        if (auto* flyers = UIFlyersRequestsManager::Instance()) flyers->RequestInGameFlyerShow<UIFlyerSuddenDeath>();
    if (InputsManager* input = InputsManager::Instance()) input->SetInputEnabled(false);
    Match::Instance()->SuddenDeathTimerEnded = true;
    Match::Instance()->SuddenDeath.Reset();
}
