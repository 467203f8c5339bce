#pragma once

#include <vector>

#include "engine/objects/World.h"

class SoundListener;
class SoundSource;

/// Lets the loudest sources speak through the few voices of the sound device.
class SoundSystem final : public System {
public:
    SoundSystem();
    ~SoundSystem() override;
    static SoundSystem& Current() { return World::Current().Get<SoundSystem>(); }

    void Start(SoundSource& source);
    void End(SoundSource& source);
    void Add(SoundListener& listener) { listeners.push_back(&listener); }
    void Remove(SoundListener& listener) { std::erase(listeners, &listener); }
    /// Real seconds, but for those in which the game was in the background: sounds stand still there.
    double Now() const;

    void OnDrawing() override;

private:
    struct Heard;
    Heard Hear(SoundSource& source) const;
    void OnPaused(bool paused);

    std::vector<SoundSource*> playing;
    std::vector<SoundListener*> listeners;  // the newest one counts
    double pausedAt = -1, pausedFor = 0;    // real time; below 0 while the game runs
};
