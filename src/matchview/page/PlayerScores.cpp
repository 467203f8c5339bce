#include "matchview/page/PlayerScores.h"

#include <algorithm>

#include "core/text/Translation.h"
#include "gameplay/match/Match.h"

REGISTER(UILeaderboardPositionText) {
    FIELDS(MainText, AppendixText);
}

REGISTER(UIPlayerScoreClassic) {
    FIELDS(PositionObject, ScoreObject, ShootoutObject);
}

REGISTER(UIPlayerScoreRush) {
    FIELDS(PositionObject, outlinesToChange, shadowsToChange, glow, firstPositionOutlineColor, otherPositionOutlineColor,
           firstPositionGlowColor, otherPositionGlowColor, firstPositionShadowColor, otherPositionShadowColor);
}

static GolfPlayer* LocalPlayer() {
    return Match::Instance() ? Match::Instance()->ThePlayer.Get() : nullptr;
}

void UILeaderboardPositionText::SetPositionText(int position) {
    if (position == prevRank) return;
    prevRank = position;
    MainText->SetText(std::to_string(position));
    constexpr int lastWithOwnEnding = 4;
    AppendixText->SetText(Translation::Text("rank_position_app_" + std::to_string(std::min(position, lastWithOwnEnding))));
}

void UILeaderboardPositionText::Clear() {
    prevRank = 0;
    MainText->SetText("–");
    AppendixText->SetText("");
}

void UILeaderboardPositionText::SetScoreText(int score) {
    MainText->SetText(std::to_string(score));
    AppendixText->SetKey("rank_score_app");
}

// Classic

void UIPlayerScoreClassic::OnStart() {
    GolfPlayer* player = LocalPlayer();
    if (!player) return;
    player->ScoreChanged.Once(this, &UIPlayerScoreClassic::OnScoreChanged);
    player->RankChanged.Once(this, &UIPlayerScoreClassic::OnRankChanged);
    player->Spawned.Once(this, &UIPlayerScoreClassic::OnSpawned);
    player->BeginHoleReached.Once(this, &UIPlayerScoreClassic::CheckShootout);
}

void UIPlayerScoreClassic::Clear() {
    ScoreObject->SetScoreText(0);
    PositionObject->Clear();
    CheckShootout();
}

/// Whoever plays on isn't the last because others were quicker: only a finished hole counts.
void UIPlayerScoreClassic::OnRankChanged(int rank) {
    if (LocalPlayer()->LastHoleCompleted() || Match::Instance()->SuddenDeathTimerEnded) PositionObject->SetPositionText(rank);
}

void UIPlayerScoreClassic::CheckShootout() {
    const Match* match = Match::Instance();
    const bool isShootout = match && match->IsInMatchWithShootout() && match->IsInShootoutHole() && match->ShootoutData;
    PositionObject->Object().SetActive(!isShootout);
    if (ShootoutObject) ShootoutObject->SetActive(isShootout);
}

// Rush

void UIPlayerScoreRush::OnWake() {
    GolfPlayer* player = LocalPlayer();
    if (!player) return;
    player->RankChanged.Once(this, &UIPlayerScoreRush::OnRankChanged);
    player->Shot.Once(this, &UIPlayerScoreRush::OnShot);
}

void UIPlayerScoreRush::Clear() {
    prevRank = 0;
    PositionObject->Clear();
}

void UIPlayerScoreRush::OnShot() {
    OnRankChanged(LocalPlayer()->GetCurrentRank());
}

void UIPlayerScoreRush::OnRankChanged(int rank) {
    if (rank == prevRank || LocalPlayer()->ShotsCount() + LocalPlayer()->HoleCounter == 0) return;
    prevRank = rank;
    PositionObject->SetPositionText(rank);
    const bool isFirst = rank == 1;
    for (const Ref<Outline>& outline : outlinesToChange) outline->SetColor(isFirst ? firstPositionOutlineColor : otherPositionOutlineColor);
    for (const Ref<Shadow>& shadow : shadowsToChange) shadow->SetColor(isFirst ? firstPositionShadowColor : otherPositionShadowColor);
    if (glow) glow->SetColor(isFirst ? firstPositionGlowColor : otherPositionGlowColor);
}
