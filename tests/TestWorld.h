#pragma once

#include <gtest/gtest.h>

#include "engine/objects/Fault.h"
#include "engine/objects/World.h"
#include "engine/time/Clocks.h"

/// A world whose clocks the test moves. A fault in any component fails the test.
class TestWorld {
public:
    TestWorld() {
        Faults::Handle([](const std::string& fault) { ADD_FAILURE() << fault; });
        FrameClock::SkipElapsed();
    }
    ~TestWorld() { Faults::Handle({}); }

    void RunFrame(double seconds = 1.0 / 60) {
        clocks.Advance(seconds);
        world.RunFrame();
    }
    /// As many frames of 1/60 s as fit.
    void RunFor(double seconds) {
        for (double passed = 0; passed < seconds - 1e-9; passed += 1.0 / 60) RunFrame();
    }

    ManualClocks clocks;
    World world;
};
