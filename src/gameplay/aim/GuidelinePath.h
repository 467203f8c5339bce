#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Vector.h"

/// The way that a rolling ball would take: straight on, off walls, up slopes, and a little way over an edge.
struct GuidelinePath {
    struct Rules {
        std::uint32_t layers = ~0u;
        int mostTurns = 3;
        float ballRadius = 0.08f;   // a little less than it has: it rolls on the ground without touching it
        float slopeFrom = 0.1f;     // ground whose normal points higher than that is rolled on, the rest is bounced off
        float slopeLift = 0.1f;     // above ground that rises
        float slopeBounce = 0;      // degrees that such ground throws it up at most
        bool keepsHeading = false;  // on ground that also leans to the side
        bool bounces = true;        // off walls; otherwise it ends there
        float wallTurn = 1;         // degrees that a wall turns it farther away
        float groundDepth = 0.2f, beyondEdge = 1;
    };

    std::vector<Vector3> points;
    float wantedLength = 0;  // without walls in the way; the line fades towards its end there

    GuidelinePath() = default;
    GuidelinePath(const Vector3& start, const Vector3& direction, float length, const Rules& rules);
};
