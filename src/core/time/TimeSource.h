#pragma once

#include <deque>

#include "core/containers/IntrusiveList.h"
#include "core/events/Signal.h"
#include "core/time/Easing.h"

class TimeKeeper;

/// Measures its own time: the real time of each frame, capped, times a multiplier. Can be paused, as often as it is resumed again,
/// and can ease its multiplier through a queue of slow-motion ramps that run in real time.
/// The master of the game's time also drives the time scale and the fixed step of the whole game.
class TimeSource : public IntrusiveListNode<TimeSource> {
public:
    using EaseFunction = KDT::Math::KDTEasing::EaseFunction;

    float maxDeltaTime = 1.0f / 12;  // longest real time counted for one frame
    float fixedDeltaTime = 0.02f;    // length of the game's fixed step at multiplier 1, when this is the master
    KDT::Core::Signal onPause, onResume;

    double TotalTime() const { return totalTime; }
    /// Both read as 0 while paused.
    float DeltaTime() const { return IsPaused() ? 0 : deltaTime; }
    float TimeMultiplier() const { return IsPaused() ? 0 : timeMultiplier; }
    /// Never below 0. A ramp that ends at 0 leaves the source there until this is called.
    void SetTimeMultiplier(float value);

    bool IsPaused() const { return pauseCounter > 0; }
    bool IsMaster() const;
    bool IsPlayingSloMo() const { return !sloMoEffects.empty(); }

    void Pause();
    /// One resume too many swallows the next pause.
    void Resume();
    void ResetTime();
    /// Called by the manager, once a frame.
    void UpdateTime();

    /// Replaces all ramps by this one.
    void PlaySloMo(float startTimeMultiplier, float endTimeMultiplier, float duration, EaseFunction easeFunction);
    void PlaySloMo(float endTimeMultiplier, float duration, EaseFunction easeFunction = KDT::Math::KDTEasing::EaseNone);
    /// Begins when the last ramp ends.
    void QueueSloMo(float startTimeMultiplier, float endTimeMultiplier, float duration, EaseFunction easeFunction);
    void QueueSloMo(float endTimeMultiplier, float duration, EaseFunction easeFunction = KDT::Math::KDTEasing::EaseNone);
    /// Before the planned end the multiplier goes back to what it was when the ramps began.
    void StopSloMo();

    void OnEnable() override;
    void OnDisable() override;

protected:
    /// The manager that this source belongs to; null once it is gone.
    virtual TimeKeeper* Keeper() const;
    /// Only the master of the game's own time does: the frame's time scale follows it.
    virtual bool DrivesGame() const { return IsMaster(); }

private:
    struct SloMoEffect {
        double startTime;
        float duration, begin, delta;
        EaseFunction easeFunc;
    };
    void UpdateSloMo();
    void DrivePlatform() const;

    double lastPauseTime = 0, totalPauseTime = 0;
    double realTime = 0;  // real clock without the pauses
    double totalTime = 0;
    float deltaTime = 0;
    float timeMultiplier = 1;
    int pauseCounter = 0;
    bool lockPause = false;  // while the pause signals are raised

    std::deque<SloMoEffect> sloMoEffects;
    float sloMoBeginTimeMult = 1;
    double sloMoEndTime = 0;
    float sloMoEndTimeMult = 1;
};
