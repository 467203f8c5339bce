#pragma once

#include <memory>

#include "core/containers/QueuePool.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"

/// Points that fly from a claimed mission to the big prize, one after the other, each a little quicker than the one before.
class UIMissionPointFeedback final : public Component {
public:
    Ref<ImageView> pointTemplate;
    Ref<SceneObject> animBlockToMove;  // where they begin, with how many they are
    Ref<Text> tfWonMission;
    float animDurationSinglePoint = 0.33f, animGapBetweenPoints = 0.1f;  // seconds
    float velocityFactor = 0.03f;                                        // seconds that each further point is quicker
    float arc = 0.9f;                                                    // that they swing out on their way, in the world

    /// Between two places in the world. Many points are shown by few pictures. Seconds until the first one arrives, and from there until
    /// the last one does.
    struct Times {
        float toFirst = 0, toLast = 0;
    };
    Times AnimateMissionPoints(int points, const Vector3& from, const Vector3& to);

    void OnWake() override;
    void OnDisable() override;

private:
    static int GetAnimationConvertedAmount(int points);
    Routine ShowAmount(Vector3 from, float seconds);
    Routine FlyToTarget(Vector3 from, Vector3 to, float delay, float seconds);

    NotCloned<std::unique_ptr<QueuePool<ImageView>>> pool;
};
