#include "core/time/TimeOut.h"

#include "core/time/TimeManager.h"

namespace Orv_ServicesUtils {

namespace TimeOut {

TimeOut::TimeOut(std::string id) : TimeOut(std::move(id), &TimeManager::time) {}

void TimeOut::SetTimeOutListener(TimeOutListener* newListener) {
    listener = newListener;
    auto* tracked = dynamic_cast<Tracked*>(newListener);
    isListenerTracked = tracked != nullptr;
    trackedListener = tracked;
}

void TimeOut::StartTimeOut() {
    timeoutRoutine.Stop();
    timeoutRoutine = {};
    RoutineHandle started = component->Start(DoTimeOut(timeoutSeconds));
    if (started.IsRunning()) timeoutRoutine = started;
}

Routine TimeOut::DoTimeOut(float seconds) {
    double start = clock();
    while (clock() - start < seconds) co_await EndOfFrame();
    Expire();  // the last step: the listener may destroy this timeout or start it again
}

void TimeOut::Expire() {
    if (listener && (!isListenerTracked || trackedListener)) listener->OnTimeOut(std::string(id));
}

}  // namespace TimeOut

namespace {

class TimeoutWrapper final : public Timer, private TimeOut::TimeOutListener {
public:
    TimeoutWrapper(std::string id, Component& host, std::function<void()> callback) : timeout(std::move(id)), action(std::move(callback)) {
        timeout.SetComponent(host);
        timeout.SetTimeOutListener(this);
    }
    void ResetAndStartTimer() override { timeout.StartTimeOut(); }
    void StopTimer() override { timeout.StopTimeOut(); }
    void SetTimeOutSeconds(float seconds) override { timeout.SetTimeOutSeconds(seconds); }

private:
    void OnTimeOut(const std::string&) override {
        std::function<void()> call = action;  // it may destroy this timer
        if (call) call();
    }

    TimeOut::TimeOut timeout;
    std::function<void()> action;
};

}  // namespace

std::unique_ptr<Timer> TimeOutTimerFactory::CreateTimer(std::string timerId, Component& host, std::function<void()> timeoutCallback) {
    return std::make_unique<TimeoutWrapper>(std::move(timerId), host, std::move(timeoutCallback));
}

}  // namespace Orv_ServicesUtils

namespace Corvalen::Core {

TimeOut::TimeOut(std::string id) : Orv_ServicesUtils::TimeOut::TimeOut(std::move(id), &TimeManager::Time) {}

}  // namespace Corvalen::Core
