#include "engine/sound/SoundDevice.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <unordered_map>
#include <vector>

#include "engine/sound/SoundClip.h"

namespace {
constexpr int mostVoices = 32;

bool HasSoundCard() {
    std::error_code none;
    for (const auto& file : std::filesystem::directory_iterator("/dev/snd", none))
        if (file.path().filename().string().starts_with("controlC")) return true;
    return false;
}
}  // namespace

struct SoundDevice::State {
    struct Voice {
        ALuint id = 0;
        const void* owner = nullptr;
    };
    struct Recording {
        ALuint id = 0;
        std::shared_ptr<const SoundClip::Samples> samples;  // as long as it is the same, the buffer is right
    };

    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    std::vector<Voice> voices;
    std::unordered_map<const SoundClip*, Recording> recordings;

    ALuint BufferOf(const SoundClip& clip);
    static void Apply(ALuint voice, const Setting& setting);
};

std::unique_ptr<SoundDevice> SoundDevice::Open() {
    // Without a sound card only a sound server can play; the other drivers would fill the terminal with complaints.
    if (!HasSoundCard()) setenv("ALSOFT_DRIVERS", "pipewire,pulse", 0);
    auto state = std::make_unique<State>();
    state->device = alcOpenDevice(nullptr);
    if (!state->device) return nullptr;
    constexpr ALCint wishes[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
    state->context = alcCreateContext(state->device, wishes);
    if (!state->context || !alcMakeContextCurrent(state->context)) {
        if (state->context) alcDestroyContext(state->context);
        alcCloseDevice(state->device);
        return nullptr;
    }
    alGetError();
    for (int i = 0; i < mostVoices; i++) {
        State::Voice voice;
        alGenSources(1, &voice.id);
        if (alGetError() != AL_NO_ERROR) break;
        alSourcei(voice.id, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcef(voice.id, AL_ROLLOFF_FACTOR, 0);  // distance is worked out by the sound system
        state->voices.push_back(voice);
    }
    return std::unique_ptr<SoundDevice>(new SoundDevice(std::move(state)));
}

SoundDevice::SoundDevice(std::unique_ptr<State> state) : state(std::move(state)) {}

SoundDevice::~SoundDevice() {
    for (State::Voice& voice : state->voices) alDeleteSources(1, &voice.id);
    for (auto& [clip, recording] : state->recordings) alDeleteBuffers(1, &recording.id);
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(state->context);
    alcCloseDevice(state->device);
}

ALuint SoundDevice::State::BufferOf(const SoundClip& clip) {
    std::shared_ptr<const SoundClip::Samples> samples = clip.Load();
    if (!samples || samples->values.empty()) return 0;
    Recording& recording = recordings[&clip];
    if (recording.samples == samples) return recording.id;
    if (recording.id) {
        for (Voice& voice : voices) {  // a buffer in use can't go
            ALint used = 0;
            alGetSourcei(voice.id, AL_BUFFER, &used);
            if (static_cast<ALuint>(used) == recording.id) {
                alSourceStop(voice.id);
                alSourcei(voice.id, AL_BUFFER, 0);
                voice.owner = nullptr;
            }
        }
        alDeleteBuffers(1, &recording.id);
    }
    alGenBuffers(1, &recording.id);
    alBufferData(recording.id, samples->channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples->values.data(),
                 static_cast<ALsizei>(samples->values.size() * sizeof(int16_t)), samples->rate);
    recording.samples = std::move(samples);
    return recording.id;
}

void SoundDevice::State::Apply(ALuint voice, const Setting& setting) {
    alSourcef(voice, AL_GAIN, setting.volume);
    alSourcef(voice, AL_PITCH, setting.pitch);
    alSourcei(voice, AL_LOOPING, setting.loop);
    alSource3f(voice, AL_POSITION, setting.pan, 0, -std::sqrt(std::max(0.0f, 1 - setting.pan * setting.pan)));
}

int SoundDevice::VoiceCount() const {
    return static_cast<int>(state->voices.size());
}

void SoundDevice::Start(int number, const void* owner, const SoundClip& clip, float position, const Setting& setting) {
    Stop(number);
    ALuint buffer = state->BufferOf(clip);
    if (!buffer) return;
    State::Voice& voice = state->voices[static_cast<size_t>(number)];
    voice.owner = owner;
    alSourcei(voice.id, AL_BUFFER, static_cast<ALint>(buffer));
    State::Apply(voice.id, setting);
    alSourcef(voice.id, AL_SEC_OFFSET, position);
    alSourcePlay(voice.id);
}

void SoundDevice::Change(int number, const Setting& setting) {
    State::Apply(state->voices[static_cast<size_t>(number)].id, setting);
}

void SoundDevice::Stop(int number) {
    State::Voice& voice = state->voices[static_cast<size_t>(number)];
    if (!voice.owner) return;
    alSourceStop(voice.id);
    alSourcei(voice.id, AL_BUFFER, 0);
    voice.owner = nullptr;
}

void SoundDevice::StopOwner(const void* owner) {
    if (int voice = VoiceOf(owner); voice >= 0) Stop(voice);
}

int SoundDevice::VoiceOf(const void* owner) const {
    auto voice = std::ranges::find(state->voices, owner, &State::Voice::owner);
    return voice == state->voices.end() ? -1 : static_cast<int>(voice - state->voices.begin());
}

void SoundDevice::SetVolume(float volume) {
    constexpr float loudness = 2.7f;  // about -16 LUFS in play, as other games on phones; the limiter holds the few peaks
    alListenerf(AL_GAIN, volume * loudness);
}

void SoundDevice::SetPaused(bool paused) {
    for (State::Voice& voice : state->voices) {
        ALint now = 0;
        alGetSourcei(voice.id, AL_SOURCE_STATE, &now);
        if (paused)
            alSourcePause(voice.id);
        else if (now == AL_PAUSED)
            alSourcePlay(voice.id);
    }
}
