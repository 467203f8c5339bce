#pragma once

/// How many frames there are.
class FrameRate {
public:
    /// Frames a second that the game aims at; at least 1.
    static int Target();
    static void SetTarget(int rate);
    /// For films: from now on each frame moves the game on by that part of a second, however long it takes. 0 measures again.
    static void SetCapture(int rate);
};
