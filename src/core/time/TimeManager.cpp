#include "core/time/TimeManager.h"

#include "engine/time/Clocks.h"

REGISTER(TimeManager) {
    FIELDS(avoidApplicationPause, onGamePaused, onGameResumed);
}

TimeKeeper* Corvalen::Core::TimeSource::Keeper() const {
    return TimeManager::Instance();
}

void TimeKeeper::TakeOverPlatformSteps() {
    if (!masterSource) return;
    masterSource->fixedDeltaTime = FrameTime::FixedStep();
    masterSource->maxDeltaTime = FrameTime::LongestDelta();
}

void TimeKeeper::UpdateSources() {
    for (TimeSource& source : sources) source.UpdateTime();
}

void TimeKeeper::PauseWithApplication(bool paused) {
    if (avoidApplicationPause || appIsPaused == paused) return;
    appIsPaused = paused;
    if (!masterSource) return;
    if (paused) {
        masterSource->Pause();
    } else {
        masterSource->Resume();
    }
}

void TimeKeeper::SetMasterSource(TimeSource* value) {
    if (masterSource && value) {
        if (masterSource->IsPaused() && !value->IsPaused()) onGameResumed.Invoke();
        if (!masterSource->IsPaused() && value->IsPaused()) onGamePaused.Invoke();
    }
    masterSource = value;
    if (!value) return;
    FrameTime::SetFixedStep(value->fixedDeltaTime);
    FrameTime::SetLongestDelta(value->maxDeltaTime);
}
