#pragma once

#include <cstdint>

/// Time as frames see it: stands still while a frame is worked on, scaled, never jumps by more than the longest delta.
/// Inside a fixed step, Delta() is the length of the step.
class FrameTime {
public:
    static double Now();       // seconds since the start
    static float Delta();      // seconds since the last frame
    static float RealDelta();  // the same, unscaled
    static uint64_t Frame();   // number of the current frame

    static float Scale();
    static void SetScale(float scale);  // 0 stops fixed steps and scaled waits
    static float FixedStep();
    static void SetFixedStep(float seconds);  // held above a small positive value
    static float LongestDelta();
    static void SetLongestDelta(float seconds);
};

/// Seconds since the start, whatever the time scale; moves on within a frame.
class RealTime {
public:
    static double Now();
};

/// The device's own clock: seconds that also count while the machine sleeps.
class NativeTime {
public:
    static double Now();
};

/// The calendar, in ticks of 100 nanoseconds since the year 1.
class WallClock {
public:
    static constexpr int64_t ticksPerSecond = 10'000'000;
    static constexpr int64_t unixEpochTicks = 621'355'968'000'000'000;

    static int64_t UtcTicks();
    static int64_t LocalTicks() { return UtcTicks() + UtcOffsetSeconds() * ticksPerSecond; }
    static int64_t UtcOffsetSeconds() { return UtcOffsetSeconds(UtcTicks()); }
    /// How far local time is ahead of UTC at another moment: summer time differs.
    static int64_t UtcOffsetSeconds(int64_t utcTicks);
    static int64_t UnixSeconds() { return (UtcTicks() - unixEpochTicks) / ticksPerSecond; }
};

/// Takes all clocks into the hand of a test (or of a headless run) while it lives.
class ManualClocks {
public:
    /// Starts at this moment of the calendar, in Unix seconds.
    explicit ManualClocks(int64_t unixSeconds = 1'750'000'000, int64_t utcOffsetSeconds = 0);
    ~ManualClocks();
    ManualClocks(const ManualClocks&) = delete;

    /// Moves the real, the native and the wall clock on together.
    void Advance(double seconds);
    void SetWall(int64_t unixSeconds);
    void SetUtcOffset(int64_t seconds);
};

/// Driven by the frame loop alone.
class FrameClock {
public:
    /// Begins a frame; the delta since the last one is measured on the real clock.
    static void BeginFrame();
    /// Begins a frame of exactly this length, whatever the real clock says.
    static void BeginFrame(float realDelta);
    /// True when one more fixed step is due in this frame; Delta() reads as the step until EndFixedStep().
    static bool BeginFixedStep();
    static void EndFixedStep();
    /// Forgets time that passed outside the loop, such as a pause.
    static void SkipElapsed();
    static void Reset();
};
