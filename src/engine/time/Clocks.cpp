/*
 * Provides frame time, which adds up limited and scaled deltas, beside the real, native and
 * calendar clocks of the system. The frame loop calls BeginFrame() and then BeginFixedStep() until
 * it returns false, with EndFixedStep() after each step that began. Frame state has no lock and so
 * belongs to one thread. While a ManualClocks lives, the other clocks read a shared state behind a
 * mutex instead of the system.
 */
#include "engine/time/Clocks.h"

#include <algorithm>
#include <atomic>
#include <ctime>
#include <mutex>

#include "engine/time/FrameRate.h"

namespace {

// A step of zero would keep BeginFixedStep() true for ever, as the fixed time would never catch
// up.
constexpr float shortestFixedStep = 0.0001f;

struct FrameState {
    double now = 0;
    double fixedNow = 0;
    // Negative until a first frame was measured; that frame then has a delta of 0.
    double lastReal = -1;
    float delta = 0, realDelta = 0;
    float scale = 1, fixedStep = 0.02f;
    float longestDelta = 0.1f;  // a hitch swallows no movement
    uint64_t frame = 0;
    int targetRate = 60;  // several movements of the game count frames
    int captureRate = 0;
    bool inFixedStep = false;
};
FrameState frame;

struct ManualState {
    double real = 0, native = 0;
    int64_t wallTicks = 0, offset = 0;
};
std::mutex manualLock;
ManualState manual;
std::atomic<int> manualUsers = 0;

template <typename T>
T Manual(T ManualState::*value) {
    std::lock_guard lock(manualLock);
    return manual.*value;
}

double Seconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return static_cast<double>(now.tv_sec) + now.tv_nsec * 1e-9;
}

}  // namespace

double FrameTime::Now() {
    return frame.inFixedStep ? frame.fixedNow : frame.now;
}
float FrameTime::Delta() {
    return frame.inFixedStep ? frame.fixedStep : frame.delta;
}
float FrameTime::RealDelta() {
    return frame.realDelta;
}
uint64_t FrameTime::Frame() {
    return frame.frame;
}
float FrameTime::Scale() {
    return frame.scale;
}
void FrameTime::SetScale(float scale) {
    frame.scale = std::max(0.0f, scale);
}
float FrameTime::FixedStep() {
    return frame.fixedStep;
}
void FrameTime::SetFixedStep(float seconds) {
    frame.fixedStep = std::max(shortestFixedStep, seconds);
}
float FrameTime::LongestDelta() {
    return frame.longestDelta;
}
void FrameTime::SetLongestDelta(float seconds) {
    frame.longestDelta = std::max(shortestFixedStep, seconds);
}

double RealTime::Now() {
    // The start is taken at the first call, also when manual clocks give the answer.
    static const double start = Seconds(CLOCK_MONOTONIC);
    return manualUsers ? Manual(&ManualState::real) : Seconds(CLOCK_MONOTONIC) - start;
}

double NativeTime::Now() {
    return manualUsers ? Manual(&ManualState::native) : Seconds(CLOCK_BOOTTIME);
}

int64_t WallClock::UtcTicks() {
    if (manualUsers) return Manual(&ManualState::wallTicks);
    timespec now{};
    clock_gettime(CLOCK_REALTIME, &now);
    // 1.5 seconds after the Unix epoch are 10,000,000 + 5,000,000 ticks on top of unixEpochTicks.
    return unixEpochTicks + now.tv_sec * ticksPerSecond + now.tv_nsec / 100;
}

int64_t WallClock::UtcOffsetSeconds(int64_t utcTicks) {
    if (manualUsers) return Manual(&ManualState::offset);
    time_t moment = (utcTicks - unixEpochTicks) / ticksPerSecond;
    tm local{};
    localtime_r(&moment, &local);
    return local.tm_gmtoff;
}

ManualClocks::ManualClocks(int64_t unixSeconds, int64_t utcOffsetSeconds) {
    std::lock_guard lock(manualLock);
    manual = {0, 0, WallClock::unixEpochTicks + unixSeconds * WallClock::ticksPerSecond, utcOffsetSeconds};
    manualUsers++;
}

ManualClocks::~ManualClocks() {
    manualUsers--;
}

void ManualClocks::Advance(double seconds) {
    std::lock_guard lock(manualLock);
    manual.real += seconds;
    manual.native += seconds;
    // Adding a half rounds to the nearest tick when moving forward, where the cast alone would cut
    // off.
    manual.wallTicks += static_cast<int64_t>(seconds * WallClock::ticksPerSecond + 0.5);
}

void ManualClocks::SetWall(int64_t unixSeconds) {
    std::lock_guard lock(manualLock);
    manual.wallTicks = WallClock::unixEpochTicks + unixSeconds * WallClock::ticksPerSecond;
}

void ManualClocks::SetUtcOffset(int64_t seconds) {
    std::lock_guard lock(manualLock);
    manual.offset = seconds;
}

int FrameRate::Target() {
    return frame.targetRate;
}
void FrameRate::SetTarget(int rate) {
    frame.targetRate = std::max(rate, 1);
}
void FrameRate::SetCapture(int rate) {
    frame.captureRate = rate;
}

void FrameClock::BeginFrame() {
    double real = RealTime::Now();
    double elapsed = frame.lastReal < 0 ? 0 : real - frame.lastReal;
    // Noted while capturing too, so that measuring resumes from the last frame and not from the
    // start of the film.
    frame.lastReal = real;
    // A capture rate of 30 makes each frame 1/30 of a second long.
    BeginFrame(static_cast<float>(frame.captureRate > 0 ? 1.0 / frame.captureRate : elapsed));
}

void FrameClock::BeginFrame(float realDelta) {
    // The limit applies before the scale: with a limit of 0.1 and a scale of 2, a hitch of 0.5
    // seconds gives a real delta of 0.1 and a delta of 0.2.
    frame.realDelta = std::clamp(realDelta, 0.0f, frame.longestDelta);
    frame.delta = frame.realDelta * frame.scale;
    frame.now += frame.delta;
    frame.frame++;
}

bool FrameClock::BeginFixedStep() {
    // With steps of 0.02 and a frame of 0.05, two steps run; a third would reach 0.06, so the
    // remaining 0.01 waits for the next frame. The tiny allowance keeps rounding from putting off
    // a step that is just due.
    if (frame.scale <= 0 || frame.fixedNow + frame.fixedStep > frame.now + 1e-9) return false;
    frame.fixedNow += frame.fixedStep;
    frame.inFixedStep = true;
    return true;
}

void FrameClock::EndFixedStep() {
    frame.inFixedStep = false;
}
void FrameClock::SkipElapsed() {
    // The next measured frame counts from here.
    frame.lastReal = RealTime::Now();
}
// Scale, fixed step, limits and rates return to their defaults as well, not only the times.
void FrameClock::Reset() {
    frame = {};
}
