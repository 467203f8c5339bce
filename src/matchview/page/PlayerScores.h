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
    /// Nobody has a place yet. The next one is written, whatever it is.
    void Clear();

private:
    int prevRank = 0;
};

/// The local player's place and strokes in a classic match.
class UIPlayerScoreClassic final : public Component {
public:
    Ref<UILeaderboardPositionText> PositionObject, ScoreObject;
    Ref<SceneObject> ShootoutObject;  // in place of the position, on the shootout hole
    bool IsAnimating = false;

    /// No stroke yet, and no place.
    void Clear();

    void OnStart() override;

private:
    void OnScoreChanged(int score) { ScoreObject->SetScoreText(score); }
    void OnRankChanged(int rank);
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

    /// No place before the first shot.
    void Clear();

    void OnWake() override;

private:
    void OnRankChanged(int rank);
    void OnShot();

    int prevRank = 0;
};
