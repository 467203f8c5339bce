#include "presentation/audio/AudioManager.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/objects/World.h"
#include "engine/sound/Sound.h"
#include "engine/storage/Settings.h"

REGISTER(AudioManager) {
    FIELDS(AUDIO_SOURCES, GenericAudioClips, SceneAudioClips);
}

namespace {

constexpr const char* soundsKey = "SoundsEnabled";
constexpr const char* musicsKey = "MusicsEnabled";
constexpr float lowestPitch = 0.01f;
constexpr float earshot = 50;  // units: full volume up to a tenth of it, which is where the camera stands behind the player's ball
constexpr float slowFade = 200 / 60.0f;  // seconds

bool Holds(const Ref<SoundSource>& source, std::string_view clip) {
    return source && source->clip && source->clip->name == clip;
}

void Store(const char* key, bool on) {
    Settings::Player().SetInt(key, on);
}

}  // namespace

void AudioManager::OnWake() {
    if (AUDIO_SOURCES < 1) {
        Log::Error("[ ERROR ] : AudioManager::Initialize -> please specify pool size in the inspector!");
        return;
    }
    if (GenericAudioClips.empty())
        for (SoundClip* clip : Assets::All<SoundClip>()) GenericAudioClips.emplace_back(clip);
    if (GenericAudioClips.empty()) Log::Error("[ ERROR ] : AudioManager::Initialize -> GenericAudioClips are empty!");
    AddClips(GenericAudioClips, "GenericAudioClips");
    AddClips(SceneAudioClips, "SceneAudioClips");

    SoundsEnabled = Settings::Player().GetInt(soundsKey, 1) > 0;
    ReadMusicEnabled(false);
    for (int i = 0; i < AUDIO_SOURCES; i++) sources.emplace_back(&Object().Add<SoundSource>());
    music = &Object().Add<SoundSource>();
    music->loop = true;
    Sound::SetVolume(1);
}

void AudioManager::ReadMusicEnabled(bool defaultValue) {
    MusicsEnabled = Settings::Player().GetInt(musicsKey, defaultValue) > 0;
}

void AudioManager::AddClips(const std::vector<Ref<SoundClip>>& clips, const char* list) {
    for (const Ref<SoundClip>& clip : clips) {
        if (clip)
            clipsByName[clip->name] = clip;
        else
            Log::Warning("Sound missing in {}!", list);
    }
}

SoundClip* AudioManager::FindClip(std::string_view name) const {
    auto found = clipsByName.find(name);
    if (found != clipsByName.end()) return found->second.Get();
    Log::Warning("There is no sound called {}", name);
    return nullptr;
}

void AudioManager::ReplaceSceneClips(std::vector<Ref<SoundClip>> newClips) {
    for (const Ref<SoundClip>& clip : SceneAudioClips)
        if (clip) clipsByName.erase(clip->name);
    SceneAudioClips = std::move(newClips);
    AddClips(SceneAudioClips, "SceneAudioClips");
}

/// The game is in the background. Sounds that are played all the same stay silent, but for those that are meant for a pause.
void AudioManager::OnPause(bool paused) {
    sourcesPaused = paused;
    Mute();
}

void AudioManager::Mute() {
    if (sources.empty()) return;
    const bool isQuiet = sourcesPaused || silences > 0;
    for (const Ref<SoundSource>& source : sources) source->mute = isQuiet || !SoundsEnabled;
    music->mute = isQuiet;
    Sound::SetVolume(isQuiet ? 0 : 1);
}

void AudioManager::Silence::Change(int by) {
    silences += by;
    if (!World::Exists()) return;
    if (AudioManager* manager = World::Current().FindFirst<AudioManager>()) manager->Mute();
}

// Sounds

SoundSource* AudioManager::PlaySound(const std::string& name, const SoundOptions& options) {
    if (!SoundsEnabled) return nullptr;
    if (options.delay > 0) {
        Start(PlayLater(name, options));
        return nullptr;
    }
    auto free = std::ranges::find_if(sources, [](const Ref<SoundSource>& source) { return !source->IsPlaying(); });
    if (free == sources.end()) return nullptr;

    SoundSource& source = **free;
    source.clip = FindClip(name);
    source.volume = options.volume;
    source.pitch = std::max(options.pitch, lowestPitch);
    source.pan = options.pan;
    source.loop = options.loop;
    source.mute = false;
    if (sourcesPaused) Sound::SetVolume(options.playInPause && silences == 0 ? 1 : 0);
    source.Play();
    return &source;
}

Routine AudioManager::PlayLater(std::string name, SoundOptions options) {
    co_await Seconds(options.delay);
    options.delay = 0;
    PlaySound(name, options);
}

void AudioManager::PlaySoundDelayed(const std::string& name, float delay, float volume) {
    PlaySound(name, {.volume = volume, .delay = delay});
}

SoundSource* AudioManager::PlaySoundWithFade(const std::string& name) {
    SoundSource* source = PlaySound(name);
    if (source) source->FadeOut(slowFade);
    return source;
}

SoundSource* AudioManager::PlaySoundRangeMinMax(const std::string& name, int rangeMin, int rangeMax, const SoundOptions& options) {
    std::string number = std::to_string(Random::Shared().Whole(rangeMin, rangeMax + 1));
    return PlaySound(name + (number.size() < 2 ? "0" : "") + number, options);
}

SoundSource* AudioManager::PlaySoundRangeMinMax(const std::string& name, int range, const SoundOptions& options) {
    return PlaySound(name + std::to_string(Random::Shared().Whole(0, range)), options);
}

SoundSource* AudioManager::PlaySoundRangeMinMaxWithPitch(const std::string& name, int rangeMin, int rangeMax, float volume, float pitch) {
    return PlaySound(name + std::to_string(Random::Shared().Whole(rangeMin, rangeMax)), {.volume = volume, .pitch = pitch});
}

void AudioManager::StopSound(std::string_view name) {
    for (const Ref<SoundSource>& source : sources) {
        if (!Holds(source, name)) continue;
        source->Stop();
        std::erase(ambients, source);
    }
}

bool AudioManager::IsPlayingSound(std::string_view name) const {
    return std::ranges::any_of(sources, [&](const Ref<SoundSource>& source) { return Holds(source, name) && source->IsPlaying(); });
}

bool AudioManager::IsStartingSound(std::string_view name) const {
    return std::ranges::any_of(sources, [&](const Ref<SoundSource>& source) {
        return Holds(source, name) && source->IsPlaying() && source->PlaybackPosition() <= 0;
    });
}

void AudioManager::PlayAmbientSound(const std::string& name, float volume) {
    if (std::ranges::any_of(ambients, [&](const Ref<SoundSource>& source) { return Holds(source, name); })) return;
    if (SoundSource* source = PlaySound(name, {.volume = volume, .loop = true})) ambients.emplace_back(source);
}

void AudioManager::StopAmbientSounds() {
    for (const Ref<SoundSource>& source : std::exchange(ambients, {})) source->Stop();
}

SoundSource* AudioManager::Play3DSound(SceneObject& place, std::string_view name, float randomPitchRange, float spatialBlend,
                                       float volume) {
    SoundClip* clip = FindClip(name);
    if (!SoundsEnabled || !clip) return nullptr;
    std::vector<SoundSource*> there = place.GetAll<SoundSource>();
    auto same = std::ranges::find_if(there, [&](SoundSource* source) { return source->clip == clip; });
    SoundSource& source = same == there.end() ? place.Add<SoundSource>() : **same;
    source.clip = clip;
    source.volume = volume;
    source.spatialBlend = spatialBlend;
    source.maximumDistance = earshot;
    source.pitch = std::max(1 + Random::Shared().Fraction(-randomPitchRange, randomPitchRange), lowestPitch);
    return Play3DSound(source);
}

SoundSource* AudioManager::Play3DSound(SoundSource& source) {
    if (!SoundsEnabled || !source.IsActiveAndEnabled()) return nullptr;
    source.Play();
    return &source;
}

void AudioManager::StopAllSources() {
    for (const Ref<SoundSource>& source : sources) source->Stop();
    ambients.clear();
    StopMusic();
}

// Music

void AudioManager::PlayMusic(const std::string& name, float volume, float startOffset) {
    if (!music) return;
    StopMusic();
    lastMusic = name;
    music->clip = FindClip(name);
    music->volume = volume;
    music->SetPlaybackPosition(startOffset);
    if (MusicsEnabled) music->Play();
}

void AudioManager::PlayMusicDelayed(const std::string& name, float delay, float volume) {
    delayedMusic.Stop();
    delayedMusic = Start(PlayMusicLater(name, delay, volume));
}

Routine AudioManager::PlayMusicLater(std::string name, float delay, float volume) {
    co_await Seconds(delay);
    std::string last = lastMusic;
    PlayMusic(name, volume);
    lastMusic = last;
}

void AudioManager::FadeInMusic(const std::string& name, float duration, float endVolume, float offset) {
    PlayMusic(name, MusicsEnabled ? 0 : endVolume, offset);
    if (music && music->IsPlaying()) music->FadeTo(endVolume, duration * endVolume);
}

void AudioManager::FadeOutMusic(float duration) {
    if (!music) return;
    if (!music->IsPlaying()) {
        music->volume = 0;
        return;
    }
    music->FadeOut(duration);
    fadingOut.Stop();
    fadingOut = Start(ForgetFadedMusic());
}

Routine AudioManager::ForgetFadedMusic() {
    while (music->IsPlaying()) co_await NextFrame();
    lastMusic.clear();
}

void AudioManager::StopMusic() {
    delayedMusic.Stop();
    fadingOut.Stop();
    lastMusic.clear();
    if (music) music->Stop();
}

void AudioManager::SetMusicVolume(float volume) {
    if (music) music->volume = volume;
}
float AudioManager::GetMusicVolume() const {
    return music ? music->volume : 0;
}
float AudioManager::CurrentMusicOffset() const {
    return music ? music->PlaybackPosition() : 0;
}
bool AudioManager::IsFadingInMusic() const {
    return music && music->IsFading() && !IsFadingOutMusic();
}

// The player's switches

void AudioManager::SwitchSounds(bool on) {
    SoundsEnabled = on;
    Store(soundsKey, on);
    for (SoundSource* source : World::Current().FindAll<SoundSource>(true))
        if (music != source) source->mute = !on;
}

void AudioManager::EnableMusics(float baseVolume) {
    MusicsEnabled = true;
    Store(musicsKey, true);
    if (music && music->clip) PlayMusic(std::string(music->clip->name), baseVolume);
}

void AudioManager::DisableMusics() {
    MusicsEnabled = false;
    Store(musicsKey, false);
    StopMusic();
    SetMusicVolume(0);
}
