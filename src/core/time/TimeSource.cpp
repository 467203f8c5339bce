#include "core/time/TimeSource.h"

#include <algorithm>

#include "core/time/TimeManager.h"
#include "engine/data/Meanwhile.h"
#include "engine/objects/Fault.h"
#include "engine/time/Clocks.h"

REGISTER(TimeSource) {
    FIELDS(maxDeltaTime, fixedDeltaTime, onPause, onResume);
}

TimeKeeper* TimeSource::Keeper() const {
    return TimeManager::Instance();
}

bool TimeSource::IsMaster() const {
    TimeKeeper* keeper = Keeper();
    return keeper && keeper->MasterSource() == this;
}

void TimeSource::OnEnable() {
    if (TimeKeeper* keeper = Keeper()) keeper->AddSource(*this);
}

void TimeSource::OnDisable() {
    if (TimeKeeper* keeper = Keeper()) keeper->RemoveSource(*this);
}

void TimeSource::SetTimeMultiplier(float value) {
    timeMultiplier = std::max(0.0f, value);
    if (!IsPaused()) DrivePlatform();  // a paused game stays still; Resume tells the platform
}

void TimeSource::DrivePlatform() const {
    if (!DrivesGame()) return;
    FrameTime::SetScale(timeMultiplier);
    FrameTime::SetFixedStep(fixedDeltaTime * timeMultiplier);
}

void TimeSource::UpdateTime() {
    if (IsPaused()) return;
    double previous = realTime;
    realTime = RealTime::Now() - totalPauseTime;
    deltaTime = std::min(static_cast<float>(realTime - previous), maxDeltaTime) * timeMultiplier;
    totalTime += deltaTime;
    if (timeMultiplier > 0) UpdateSloMo();
}

void TimeSource::Pause() {
    if (pauseCounter == 0 && !lockPause) {
        const Meanwhile telling(lockPause, true);
        lastPauseTime = RealTime::Now();
        if (DrivesGame()) FrameTime::SetScale(0);
        Guard("A listener to a pause", *this, [&] {
            if (IsMaster()) Keeper()->onGamePaused.Invoke();
            onPause.Invoke();
        });
    }
    ++pauseCounter;
}

void TimeSource::Resume() {
    if (--pauseCounter != 0) return;
    totalPauseTime += RealTime::Now() - lastPauseTime;
    DrivePlatform();
    if (IsMaster()) Keeper()->onGameResumed.Invoke();
    onResume.Invoke();
}

void TimeSource::ResetTime() {
    lastPauseTime = realTime = RealTime::Now();
    totalPauseTime = totalTime = 0;
    deltaTime = 0;
    timeMultiplier = 1;
}

void TimeSource::UpdateSloMo() {
    if (sloMoEffects.empty()) return;
    SloMoEffect effect = sloMoEffects.front();
    auto elapsed = static_cast<float>(std::max(0.0, realTime - effect.startTime));
    SetTimeMultiplier(effect.easeFunc(std::min(elapsed, effect.duration), effect.begin, effect.delta, effect.duration));
    if (elapsed < effect.duration) return;
    sloMoEffects.pop_front();
    if (sloMoEffects.empty()) SetTimeMultiplier(sloMoEndTimeMult);
}

void TimeSource::PlaySloMo(float startTimeMultiplier, float endTimeMultiplier, float duration, EaseFunction easeFunction) {
    sloMoEffects.clear();
    QueueSloMo(startTimeMultiplier, endTimeMultiplier, duration, easeFunction);
}

void TimeSource::PlaySloMo(float endTimeMultiplier, float duration, EaseFunction easeFunction) {
    PlaySloMo(timeMultiplier, endTimeMultiplier, duration, easeFunction);
}

void TimeSource::QueueSloMo(float startTimeMultiplier, float endTimeMultiplier, float duration, EaseFunction easeFunction) {
    if (sloMoEffects.empty()) {
        sloMoEndTime = realTime;
        sloMoBeginTimeMult = timeMultiplier;
    }
    sloMoEffects.push_back({sloMoEndTime, duration, startTimeMultiplier, endTimeMultiplier - startTimeMultiplier, easeFunction});
    sloMoEndTime += duration;
    sloMoEndTimeMult = endTimeMultiplier;
}

void TimeSource::QueueSloMo(float endTimeMultiplier, float duration, EaseFunction easeFunction) {
    QueueSloMo(sloMoEffects.empty() ? timeMultiplier : sloMoEndTimeMult, endTimeMultiplier, duration, easeFunction);
}

void TimeSource::StopSloMo() {
    sloMoEffects.clear();
    if (realTime < sloMoEndTime) SetTimeMultiplier(sloMoBeginTimeMult);
}
