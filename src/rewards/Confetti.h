#pragma once

#include <vector>

#include "engine/canvas/Graphic.h"

/// Paper that is thrown up and sails down over a screen, whenever it is shown:
///
///     <place name="paper" anchor="Top"><Confetti width="500"/></place>
class Confetti final : public Graphic {
public:
    int count = 80;
    float width = 0;              // of the line that it comes from, around the middle of its rectangle
    Vector2 speed{500, 1100};     // at the start, units a second
    Vector2 directions{-38, 38};  // degrees from straight up
    Vector2 lifetime{1.8f, 3.2f}, size{9, 17};
    float during = 0.12f, delay = 0;  // seconds in which all of it is thrown, and before that
    std::vector<Color> colors;        // those of the game's party paper if none are named

    Confetti() { SetTouchable(false); }

    void BuildMesh(CanvasMesh& mesh, float pixelsPerUnit) override;
    void OnEnable() override;
    void OnFrame() override;

private:
    void AddPiece(CanvasMesh& mesh, class Random& random, float age) const;

    uint64_t seed = 1;
    float age = 0;  // seconds since it was shown
};
