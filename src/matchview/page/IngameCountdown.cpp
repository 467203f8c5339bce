#include "matchview/page/IngameCountdown.h"

#include "core/text/Translation.h"
#include "engine/time/Clocks.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/match/Match.h"
#include "ui/GameSounds.h"

REGISTER(IngameCountdown) {
    FIELDS(ReadyStartGo, Ready, StartGO, ReadyText, StartText, ReadyAnim, StartAnim, ShootoutGO, ShootoutSubtitleGO, ShootoutTitle,
           ShootoutPlace, ShootoutPlaceGlow, ShootoutSubtitle, ShootoutAnim, ShootoutSubtitleAnim, WaitingTimeSubtitileShootout);
}

void IngameCountdown::Begin(float seconds) {
    countDownDuration = seconds;
    countDownTimer = 0;
    isEndedCountDownAnimation = false;
    Match::Instance()->IsInCountDown = true;
    ReadyStartGo->SetActive(true);
    StartGO->SetActive(false);
    GameSounds::Play("ready", 0.6f);
}

void IngameCountdown::StartReady(float seconds) {
    Begin(seconds);
    Ready->SetActive(true);
    ReadyText->SetKey("count_down_ready");
    ReadyAnim->Reset();
    ReadyAnim->Play();
}

bool IngameCountdown::Step(float seconds) {
    if (Match::Instance()->IsInCountDown) {
        countDownTimer += seconds;
        if (countDownTimer >= countDownDuration) Go();
        return true;
    }
    HideWhenDone();
    return false;
}

void IngameCountdown::Go() {
    GameSounds::Play("go", 0.6f);
    Ready->SetActive(false);
    ShootoutGO->SetActive(false);
    StartGO->SetActive(true);
    StartText->SetKey("count_down_start");
    StartAnim->Reset();
    StartAnim->Play();
    Match::Instance()->IsInCountDown = false;
    Ended.Raise();
}

void IngameCountdown::HideWhenDone() {
    if (isEndedCountDownAnimation || StartAnim->IsPlaying()) return;
    isEndedCountDownAnimation = true;
    for (const Ref<SceneObject>& part : {Ready, StartGO, ShootoutGO}) part->SetActive(false);
    for (const Ref<ClipPlayer>& player : {ReadyAnim, StartAnim, ShootoutAnim}) player->Reset();
}

void IngameCountdown::Stop() {
    showingSubtitle.Stop();
    for (const Ref<SceneObject>& part : {ReadyStartGo, Ready, StartGO, ShootoutGO, ShootoutSubtitleGO}) part->SetActive(false);
    isEndedCountDownAnimation = true;
    Match::Instance()->IsInCountDown = false;
}

// The shootout

void IngameCountdown::StartShootout(float seconds) {
    Begin(seconds);
    Ready->SetActive(false);
    ShootoutTitle->SetKey("shootout_ingame_title");
    ShowPlace();
    ShootoutGO->SetActive(true);
    ShootoutAnim->Reset();
    ShootoutAnim->Play();
    showingSubtitle.Stop();
    showingSubtitle = Start(ShowSubtitle());
}

/// The place that is played for, in the colour of its medal.
void IngameCountdown::ShowPlace() {
    const auto& shootout = Match::Instance()->ShootoutData;
    const std::string place = std::to_string(shootout && !shootout->stakes.empty() ? shootout->stakes.front() : 1);
    std::string ending = Translation::Text("rank_position_app_" + place);
    const bool isRaised = ending.find("°") == std::string::npos && ending != ".";
    if (isRaised) ending = "<sup>" + ending + "</sup>";
    const auto write = [&](Text& text, const std::string& rise, const std::string& look) {
        const std::string number = "<size=130%><voffset=" + rise + "><material=\"TitleBold_ShootoutFlyer_Rank" + place + look + "\">" +
                                   place + ending + "</material></voffset></size>";
        text.SetRichText(Translation::Text("shootout_ingame_place", {{"$", number}}));
    };
    write(*ShootoutPlace, "-0.1em", "");
    if (ShootoutPlaceGlow) write(*ShootoutPlaceGlow, "-0.125em", "_glow");
}

Routine IngameCountdown::ShowSubtitle() {
    constexpr float pause = 0.9f;  // seconds
    ShootoutSubtitleGO->SetActive(false);
    co_await Seconds(pause);
    ShootoutSubtitle->SetKey("shootout_ingame_subtitle");
    co_await Seconds(pause);
    ShootoutSubtitleGO->SetActive(true);
    ShootoutSubtitleAnim->Reset();
    ShootoutSubtitleAnim->Play("ShootoutSubtitleStart@");
    const auto isDragging = [] {
        const InputsManager* input = InputsManager::Instance();
        return input && input->InputBall && input->InputBall->IsDragging;
    };
    for (float shown = 0; shown < WaitingTimeSubtitileShootout && !isDragging();) {
        co_await EndOfFrame();
        if (!Match::Instance()->IsInCountDown) shown += FrameTime::Delta();
    }
    ShootoutSubtitleAnim->Play("ShootoutSubtitleEnd@");
}
