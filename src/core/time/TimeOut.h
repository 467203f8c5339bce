#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/objects/Component.h"

namespace Orv_ServicesUtils {

namespace TimeOut {

class TimeOutListener {
public:
    virtual ~TimeOutListener() = default;
    virtual void OnTimeOut(const std::string& timeoutId) = 0;
};

/// Tells its listener when so much game time has passed since the start, unless it was stopped before.
/// Runs on a host component: when that is destroyed or its object is switched off, the countdown ends without a word.
class TimeOut {
public:
    using Clock = double (*)();

    explicit TimeOut(std::string id);
    virtual ~TimeOut() { timeoutRoutine.Stop(); }
    TimeOut(const TimeOut&) = delete;

    void SetComponent(Component& host) { component = &host; }
    /// The listener must outlive the countdown, unless it is a component.
    void SetTimeOutListener(TimeOutListener* newListener);
    /// 30 at first. Counts from the next start on.
    void SetTimeOutSeconds(float seconds) { timeoutSeconds = seconds; }

    /// From zero, also while it is counting. A length of 0 expires before this returns.
    void StartTimeOut();
    void StopTimeOut() { timeoutRoutine.Stop(); }

protected:
    TimeOut(std::string id, Clock clock) : id(std::move(id)), clock(clock) {}

private:
    Routine DoTimeOut(float seconds);
    void Expire();

    std::string id;
    Clock clock;
    float timeoutSeconds = 30;
    Ref<Component> component;
    TimeOutListener* listener = nullptr;
    Ref<Tracked> trackedListener;
    bool isListenerTracked = false;
    RoutineHandle timeoutRoutine;
};

}  // namespace TimeOut

class Timer {
public:
    virtual ~Timer() = default;
    virtual void ResetAndStartTimer() = 0;
    virtual void StopTimer() = 0;
    virtual void SetTimeOutSeconds(float seconds) = 0;
};

class TimerFactory {
public:
    virtual ~TimerFactory() = default;
    virtual std::unique_ptr<Timer> CreateTimer(std::string timerId, Component& host, std::function<void()> timeoutCallback) = 0;
};

/// Makes timers of 30 seconds that call a plain function.
class TimeOutTimerFactory final : public TimerFactory {
public:
    std::unique_ptr<Timer> CreateTimer(std::string timerId, Component& host, std::function<void()> timeoutCallback) override;
};

}  // namespace Orv_ServicesUtils

namespace Corvalen::Core {

using TimeOutListener = Orv_ServicesUtils::TimeOut::TimeOutListener;

/// Counts on the in-house library's time, which goes on while the game is paused.
class TimeOut final : public Orv_ServicesUtils::TimeOut::TimeOut {
public:
    explicit TimeOut(std::string id);
};

}  // namespace Corvalen::Core
