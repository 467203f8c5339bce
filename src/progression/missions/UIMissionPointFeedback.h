#pragma once

#include <memory>

#include "core/containers/QueuePool.h"
#include "engine/canvas/ImageView.h"

/// Points that fly from a claimed mission to the big prize, one after the other, each a little quicker than the one before.
class UIMissionPointFeedback final : public Component {
public:
    Ref<ImageView> pointTemplate;
    float animDurationSinglePoint = 0.33f, animGapBetweenPoints = 0.1f;  // seconds
    float velocityFactor = 0.03f;                                        // seconds that each further point is quicker
    float arc = 0.9f;                                                    // that they swing out on their way, in the world

    /// Many points are shown by few pictures.
    static int GetAnimationConvertedAmount(int points);
    /// Between two places in the world. Seconds until the first one arrives, and from there until the last one does.
    struct Times {
        float toFirst = 0, toLast = 0;
    };
    Times AnimateMissionPoints(int pictures, const Vector3& from, const Vector3& to);

    void OnWake() override;
    void OnDisable() override;

private:
    Routine FlyToTarget(Vector3 from, Vector3 to, float delay, float seconds);

    NotCloned<std::unique_ptr<QueuePool<ImageView>>> pool;
};
