#pragma once

#include <vector>

#include "engine/canvas/Effects.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "engine/math/Vector.h"

/// A number with its ending: "2nd".
class UILeaderboardPositionText final : public Component {
public:
    Ref<Text> MainText, AppendixText;

    void SetPositionText(int position);
    void SetScoreText(int score);
    /// The next position is written, whatever it is.
    void Clear() { prevRank = 0; }

private:
    int prevRank = 0;
};

/// The local player's place and strokes in a classic match.
class UIPlayerScoreClassic final : public Component {
public:
    Ref<UILeaderboardPositionText> PositionObject, ScoreObject;
    Ref<SceneObject> ShootoutObject;  // in place of the position, on the shootout hole
    bool IsAnimating = false;

    /// No stroke yet, and this place.
    void SetScore(int position);
    void Clear() { SetScore(lastPlace); }

    void OnStart() override;

private:
    static constexpr int lastPlace = 6;
    void OnScoreChanged(int score) { ScoreObject->SetScoreText(score); }
    void OnRankChanged(int rank) { PositionObject->SetPositionText(rank); }
    void OnSpawned(const Vector3&) { CheckShootout(); }
    void CheckShootout();
};

/// The local player's place in a rush match; the leader's looks different.
class UIPlayerScoreRush final : public Component {
public:
    Ref<UILeaderboardPositionText> PositionObject;
    std::vector<Ref<Outline>> outlinesToChange;
    std::vector<Ref<Shadow>> shadowsToChange;
    Ref<ImageView> glow;
    Color firstPositionOutlineColor, otherPositionOutlineColor, firstPositionGlowColor, otherPositionGlowColor, firstPositionShadowColor,
        otherPositionShadowColor;

    /// Shows the present place, whatever stood there.
    void Clear();

    void OnWake() override;

private:
    void OnRankChanged(int rank);

    int prevRank = 0;
};
