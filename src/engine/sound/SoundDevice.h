#pragma once

#include <memory>

class SoundClip;

/// The machine's loudspeaker with its voices. Only the sound system talks to it.
class SoundDevice {
public:
    /// Null when there is none.
    static std::unique_ptr<SoundDevice> Open();
    ~SoundDevice();

    struct Setting {
        float volume = 1, pitch = 1, pan = 0;
        bool loop = false;
    };
    int VoiceCount() const;
    /// Speaks for this owner from now on.
    void Start(int voice, const void* owner, const SoundClip& clip, float position, const Setting& setting);
    void Change(int voice, const Setting& setting);
    void Stop(int voice);
    void StopOwner(const void* owner);
    /// Below 0 when no voice speaks for it; for null, a free one.
    int VoiceOf(const void* owner) const;

    void SetVolume(float volume);
    void SetPaused(bool paused);

private:
    struct State;
    explicit SoundDevice(std::unique_ptr<State> state);
    std::unique_ptr<State> state;
};
