#include "engine/sound/SoundDevice.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/sound/SoundClip.h"

namespace {
constexpr int mostVoices = 32;
constexpr float loudness = 3.1f;     // about -16 LUFS in play, as other games on phones; the mixer's limiter holds the few peaks
constexpr float highestPeak = 0.8f;  // what it holds them at: 1 dB of room is left, also between two samples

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

    SDL_AudioDeviceID speaker = 0;
    ALCdevice* mixer = nullptr;  // OpenAL only mixes: so the last word on what is heard is ours
    ALCcontext* context = nullptr;
    std::vector<Voice> voices;
    std::unordered_map<const SoundClip*, Recording> recordings;

    ~State();
    bool OpenSpeaker();
    bool OpenMixer(int rate);
    /// The speaker asks for more, on a thread of its own.
    static void Fill(void* state, uint8_t* bytes, int size);

    ALuint BufferOf(const SoundClip& clip);
    static void Apply(ALuint voice, const Setting& setting);
};

bool SoundDevice::State::OpenSpeaker() {
    // Without a sound card only a sound server can play; the other drivers would fill the terminal with complaints.
    if (!HasSoundCard()) SDL_SetHint(SDL_HINT_AUDIODRIVER, "pipewire,pulseaudio");  // SDL_AUDIODRIVER in the environment wins
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    SDL_AudioSpec wish{}, given{};
    wish.freq = 44100;
    wish.format = AUDIO_F32SYS;
    wish.channels = 2;
    wish.samples = 1024;
    wish.callback = Fill;
    wish.userdata = this;
    speaker = SDL_OpenAudioDevice(nullptr, 0, &wish, &given, SDL_AUDIO_ALLOW_FREQUENCY_CHANGE);
    return speaker && OpenMixer(given.freq);
}

bool SoundDevice::State::OpenMixer(int rate) {
    mixer = alcLoopbackOpenDeviceSOFT(nullptr);
    if (!mixer) return false;
    const ALCint wishes[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                             ALC_FLOAT_SOFT,           ALC_FREQUENCY,   rate,
                             ALC_OUTPUT_LIMITER_SOFT,  ALC_TRUE,        0};
    context = alcCreateContext(mixer, wishes);
    return context && alcMakeContextCurrent(context);
}

SoundDevice::State::~State() {
    if (speaker) SDL_CloseAudioDevice(speaker);
    for (Voice& voice : voices) alDeleteSources(1, &voice.id);
    for (auto& [clip, recording] : recordings) alDeleteBuffers(1, &recording.id);
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context);
    if (mixer) alcCloseDevice(mixer);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void SoundDevice::State::Fill(void* state, uint8_t* bytes, int size) {
    const std::span samples(reinterpret_cast<float*>(bytes), static_cast<size_t>(size) / sizeof(float));
    alcRenderSamplesSOFT(static_cast<State*>(state)->mixer, samples.data(), static_cast<ALCsizei>(samples.size() / 2));
    for (float& sample : samples) sample *= highestPeak;
}

std::unique_ptr<SoundDevice> SoundDevice::Open() {
    auto state = std::make_unique<State>();
    if (!state->OpenSpeaker()) return nullptr;
    alGetError();
    for (int i = 0; i < mostVoices; i++) {
        State::Voice voice;
        alGenSources(1, &voice.id);
        if (alGetError() != AL_NO_ERROR) break;
        alSourcei(voice.id, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcef(voice.id, AL_ROLLOFF_FACTOR, 0);  // distance is worked out by the sound system
        state->voices.push_back(voice);
    }
    SDL_PauseAudioDevice(state->speaker, 0);
    return std::unique_ptr<SoundDevice>(new SoundDevice(std::move(state)));
}

SoundDevice::SoundDevice(std::unique_ptr<State> state) : state(std::move(state)) {}

SoundDevice::~SoundDevice() = default;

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
