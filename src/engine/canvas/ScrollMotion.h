#pragma once

/// How something scrolls along one axis: follows the finger, runs on after it, and springs back from its ends.
/// Positions are units of content that lie before the window; 0 is the start.
struct ScrollMotion {
    double position = 0;
    double end = 0;       // the last position, never below 0
    double velocity = 0;  // units a second
    double window = 1;

    bool inertia = true;
    bool elastic = true;      // false: stops dead at its ends
    float slowdown = 0.135f;  // what is left of the velocity after a second
    float springTime = 0.1f;  // seconds, about, to come back

    void Grab();
    /// The finger is that far from where it grabbed the content at `grabbed`.
    void Follow(double grabbed, double distance);
    /// A frame in which a finger holds it: learns how fast it goes, for the moment when it is let go.
    void Hold(float seconds);
    /// A frame without a finger. False when nothing moves any more.
    bool Run(float seconds);
    /// The mouse wheel: each turn runs on for about so many units.
    void Push(float turns);
    void JumpTo(double to);
    /// The content was moved by somebody else; its speed stays.
    void ShiftBy(double units);
    bool IsBeyondEnd() const { return position < 0 || position > end; }
    /// 0..1, and a little beyond while it is pulled over its ends.
    double Part() const { return end > 0 ? position / end : 0; }

private:
    double heldAt = 0;  // in the last frame
};
