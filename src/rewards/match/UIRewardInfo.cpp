#include "rewards/match/UIRewardInfo.h"

#include "core/text/Translation.h"
#include "gameplay/match/Match.h"
#include "menu/Medal.h"
#include "menu/Menu.h"
#include "menu/doors/CollectionFrame.h"
#include "ui/GameSounds.h"

REGISTER(UIRewardInfo) {
    FIELDS(group, PlacementText, NicknameText, PointsText, StopwatchText, tfShootoutPosition, AvatarImage, medal, Anim, FadeAnim,
           PlayerOnly, chat, StopwatchGO, shootoutContainer, shootoutLoading, shootoutPosition);
    METHODS(Signal_OnStopwatchClick, Signal_OnProfileRelease);
}

void UIRewardInfo::Setup(const RankRow& row, bool isOwn, bool rush, bool shootout) {
    using enum GolfPlayer::ShootoutStatus;
    isPlayer = isOwn;
    hasRank = row.rank != nullptr;
    rank = hasRank ? *row.rank : PlayerInRankData();
    hasLeft = row.hasLeft;
    isRush = rush;
    withShootout = shootout;
    playerId = row.playerId;
    userId = row.userId;
    time = row.time;

    // Places may be shared, medals go to the three who are paid.
    const char* won = hasRank && !hasLeft && MedalOf(static_cast<int>(rank.rank)) ? MedalOf(row.place) : nullptr;
    medal->Object().SetActive(won != nullptr);
    if (won) medal->SetSpriteNamed(won);
    PlacementText->Object().SetActive(!won);
    PlacementText->SetText(std::to_string(row.place));
    const bool isGuest = isPlayer && !Menu::IsSignedInWithFacebook();
    NicknameText->SetText(isGuest ? row.name + " (" + Translation::Text("gameplay_you") + ")" : row.name);
    PlayerOnly->SetActive(isPlayer);

    StopwatchGO->SetActive(!isRush && row.stopwatch > 0 && !withShootout && !hasLeft);
    StopwatchText->SetText(std::to_string(row.stopwatch));
    const bool tookPart = withShootout && hasRank && !hasLeft && rank.shootoutStatus != normal;
    shootoutContainer->SetActive(tookPart);
    shootoutLoading->SetActive(tookPart && rank.shootoutStatus == shootout_in_progress);
    shootoutPosition->SetActive(tookPart && rank.shootoutStatus == shootout_done);
    tfShootoutPosition->SetText(std::to_string(rank.shootoutPosition));

    PointsText->Object().SetActive(hasRank && (!hasLeft || rank.shootoutStatus != normal));
    isShowingPoints = true;
    ShowPoints();
    if (auto* frame = Object().GetInChildren<ICollectionFrame>(true)) {
        const GolfPlayer* player = hasRank ? rank.Player.Get() : nullptr;
        frame->SetupWithMultiplier(player ? player->CollectionsMultiplier : 0, player ? player->Level : 0, isPlayer);
    }
}

void UIRewardInfo::ShowPoints() {
    const bool isStillPlaying = hasRank && isRush && rank.time < 1;
    if (isStillPlaying) {
        FadeAnim->Play();
        return PointsText->SetText(Translation::Text("leaderboard_still_playing"));
    }
    if (FadeAnim->IsPlaying()) FadeAnim->Reset();
    PointsText->SetText(isRush ? time : rank.score > 0 ? std::to_string(rank.score) : "-");
}

void UIRewardInfo::UpdateSprite(Sprite* sprite) {
    AvatarImage->SetSprite(sprite);
}

void UIRewardInfo::SetVisible(bool on) {
    group->SetAlpha(!on ? 0 : hasLeft ? 0.55f : 1);
}

void UIRewardInfo::PlayAnim() {
    Anim->Restart();
}

void UIRewardInfo::Signal_OnStopwatchClick() {
    if (!hasRank || hasLeft || isRush) return;
    GameSounds::Play("click");
    OnStopWatchClick.Raise(rank.score);
}

void UIRewardInfo::Signal_OnProfileRelease() {
    Menu::OpenProfile(userId);
}

void UIRewardInfo::TogglePoints() {
    if (!hasRank || isRush) return;
    isShowingPoints = !isShowingPoints;
    if (isShowingPoints) return ShowPoints();
    PointsText->SetText(withShootout ? Distance() : time);
}

std::string UIRewardInfo::Distance() const {
    constexpr float unknown = 1000;
    const Match* match = Match::Instance();
    std::string text = rank.shootoutFlagDist >= unknown ? "-" : GolfPlayer::GetFlagDistanceYardStr(rank.shootoutFlagDist);
    if (match && match->ShootoutIsWithSameResult(rank)) text += " (" + std::to_string(rank.shootoutPosition) + ")";
    return text + " " + Translation::Text("shootout_distance_yards_short");
}
