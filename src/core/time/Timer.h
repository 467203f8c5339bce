#pragma once

/// Counts down while it plays; whoever owns it calls Update. Needs a Reset before the first use, else it is up at once.
class Timer {
public:
    explicit Timer(float duration) : Duration(duration) {}

    float Duration;
    float time = 0;  // seconds left

    bool IsPlaying() const { return isPlaying; }
    bool IsTimeUp() const { return isTimeUp; }

    void Play() { isPlaying = true; }
    void Stop() { isPlaying = false; }
    void Reset() {
        time = Duration;
        isTimeUp = false;
    }
    void Update(float deltaTime) {
        if (!isPlaying) return;
        time -= deltaTime;
        if (time > 0) return;
        isPlaying = false;
        isTimeUp = true;
    }

private:
    bool isPlaying = false, isTimeUp = false;
};
