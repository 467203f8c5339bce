#pragma once

#include <string>
#include <vector>

#include "chat/UIChatPlayer.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "rewards/match/RankRows.h"

/// A line of the ranking on the reward page.
class UIRewardInfo final : public Component {
public:
    Ref<CanvasGroup> group;  // fades those who left, and hides the row until its turn
    Ref<Text> PlacementText, NicknameText, PointsText, StopwatchText, tfShootoutPosition;
    Ref<ImageView> AvatarImage, medal;
    Ref<ClipPlayer> Anim, FadeAnim;
    Ref<UIChatPlayer> chat;
    Ref<SceneObject> PlayerOnly, StopwatchGO, shootoutContainer, shootoutLoading, shootoutPosition;

    /// The row was tapped: its score, whose rows change between points and what decided between them.
    Event<int> OnStopWatchClick;

    void Setup(const RankRow& row, bool isPlayer, bool isRush, bool withShootout);
    void UpdateSprite(Sprite* sprite);
    void SetVisible(bool on);
    void PlayAnim();
    void Signal_OnStopwatchClick();
    void Signal_OnProfileRelease();
    /// Points, or the time or distance that decided between equal ones.
    void TogglePoints();

    std::uint32_t PlayerId() const { return playerId; }
    bool HasRank() const { return hasRank; }
    int Score() const { return hasRank ? rank.score : 0; }
    bool IsThePlayer() const { return isPlayer; }
    bool HasFinishedShootout() const { return withShootout && hasRank && rank.shootoutStatus == GolfPlayer::ShootoutStatus::shootout_done; }
    bool IsShowingPoints() const { return isShowingPoints; }
    const std::string& UserId() const { return userId; }

private:
    void ShowPoints();
    std::string Distance() const;

    PlayerInRankData rank;  // when it has one
    bool isPlayer = false, hasRank = false, hasLeft = false, isRush = false, withShootout = false, isShowingPoints = true;
    std::uint32_t playerId = 0;
    std::string userId, time;
};
