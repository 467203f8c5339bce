#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"

class GolfPlayer;

/// One participant in the ranking of a running match.
class UIIngameRankItem final : public Component {
public:
    Ref<Text> TfName, TfScore, TfPosition, TfShootoutDistance;
    Ref<SceneObject> FlagGo, positionGO, scoreGo, shootoutGo;
    Ref<ImageView> MainBg, PositionBg, PositionBgAngle;
    Color currentUserColor, currentUserPointsColor, currentUserPositionColor, currentUserPositionBgColor;
    Color otherUserColor, otherUserPointsColor, otherUserPositionColor, otherUserPositionBgColor;
    std::string userId;  // a tap opens the profile

    void Setup(const std::string& playerName, bool itsme);
    void UpdateName(const std::string& playerName, bool itsme);
    // Nothing once the player has left
    void UpdatePosition(int score, int position, bool flagActive);
    void UpdateShootoutFlagDistance(double flagDistance, int position);

    void SetFlagActive(bool active);
    void SetAsQuitted();
    /// Glides there while it can be seen.
    void MoveTo(SceneObject& slot);

    void Signal_OnProfileRelease();

    void OnFrame() override;

private:
    bool hasLeft = false, isGliding = false;
};

/// The ranking of a running match: one row each, behind a button.
class UIIngameRank final : public Component {
public:
    Ref<SceneObject> LeaderboardButton, LeaderboardContainer;
    std::vector<Ref<SceneObject>> LeaderboardContainers;  // one slot for each place
    Ref<ImageView> arrowImage;
    std::string rowTemplate = "ingameRankRow";

    bool IsLeaderboardOpen() const { return ToggleLeaderboard; }
    void Open(bool open);
    void Signal_OnLeaderBoardButtonClick();

    void InitializeLeaderboard();
    void InitializeLeaderboardShootout();
    void UpdateLeaderboard();
    void UpdateLeaderboardShootout();
    void OnPlayerQuit(std::uint32_t playerId);
    void Clear();

private:
    UIIngameRankItem& AddRow(GolfPlayer& player, size_t slot);
    void NameRow(UIIngameRankItem& row, const GolfPlayer& player);
    UIIngameRankItem* RowOf(std::uint32_t playerId) const;

    std::map<std::uint32_t, Ref<UIIngameRankItem>> RankItems;  // by the participant's id
    std::vector<Ref<GolfPlayer>> players;                      // as they are shown
    bool ToggleLeaderboard = false;
};
