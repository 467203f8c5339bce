#include "progression/missions/UIMissionPointFeedback.h"

#include <cmath>
#include <numbers>

#include "engine/time/Clocks.h"
#include "ui/GameSounds.h"

REGISTER(UIMissionPointFeedback) {
    FIELDS(pointTemplate, animBlockToMove, tfWonMission, animDurationSinglePoint, animGapBetweenPoints, velocityFactor, arc);
}

int UIMissionPointFeedback::GetAnimationConvertedAmount(int points) {
    if (points < 5) return points;
    return points < 10 ? 5 : points < 20 ? 6 : 7;
}

void UIMissionPointFeedback::OnWake() {
    pointTemplate->Object().SetActive(false);
    pool = std::make_unique<QueuePool<ImageView>>(*pointTemplate, &Object(), 7);
}

void UIMissionPointFeedback::OnDisable() {
    if (*pool) (*pool)->ReleaseAllItems();
    animBlockToMove->SetActive(false);
}

UIMissionPointFeedback::Times UIMissionPointFeedback::AnimateMissionPoints(int points, const Vector3& from, const Vector3& to) {
    if (points < 1) return {};
    tfWonMission->SetText("+" + std::to_string(points));
    GameSounds::Play("reward_trophy_increase");
    float arrival = 0;
    for (int i = 0; i < GetAnimationConvertedAmount(points); i++) {
        const float delay = animGapBetweenPoints * static_cast<float>(i);
        const float seconds = animDurationSinglePoint - velocityFactor * static_cast<float>(i);
        Start(FlyToTarget(from, to, delay, seconds));
        arrival = delay + seconds;
    }
    Start(ShowAmount(from, arrival));
    return {animDurationSinglePoint, arrival - animDurationSinglePoint};
}

Routine UIMissionPointFeedback::ShowAmount(Vector3 from, float seconds) {
    animBlockToMove->SetActive(true);
    animBlockToMove->SetPosition(from);
    co_await Seconds(seconds);
    animBlockToMove->SetActive(false);
}

Routine UIMissionPointFeedback::FlyToTarget(Vector3 from, Vector3 to, float delay, float seconds) {
    if (delay > 0) co_await Seconds(delay);
    const Ref<ImageView> point(&(*pool)->GetItemFromPool());
    for (float passed = 0; passed < seconds; passed += FrameTime::Delta()) {
        const float part = passed / seconds, swing = std::sin(part * std::numbers::pi_v<float>);
        point->Object().SetPosition(Vector3::Lerp(from, to, part * part) + Vector3(arc * swing, 0, 0));
        point->Object().SetLocalScale(Vector3::one * (1 + 0.5f * swing));
        co_await NextFrame();
    }
    GameSounds::Play("collect_trophy");
    (*pool)->ReleaseItem(*point);
}
