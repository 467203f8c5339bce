#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/sound/SoundSource.h"

/// How a sound is played: PlaySound("click", {.volume = 0.5f}).
struct SoundOptions {
    float volume = 1;
    float pitch = 1;
    float pan = 0;  // -1 left, 1 right
    bool loop = false;
    float delay = 0;           // seconds
    bool playInPause = false;  // heard while everything else is silenced
};

/// Plays all sounds and the music by the names of their clips. A name that nobody knows is silence.
///
/// Sounds share a fixed number of sources; when all of them are busy, a further sound is left out. There is one music at a time.
/// The player's switches for sounds and music are kept in the settings.
class AudioManager : public Component {
public:
    int AUDIO_SOURCES = 16;
    std::vector<Ref<SoundClip>> GenericAudioClips;  // of the whole game; when none is named, every sound that is loaded
    std::vector<Ref<SoundClip>> SceneAudioClips;    // of the current scene

    /// May be cleared for a while without touching what the player chose.
    bool SoundsEnabled = true;
    bool MusicsEnabled = false;

    void OnWake() override;
    void OnPause(bool paused) override;

    // Sounds that are the same everywhere. Null when nothing is played, or not yet.
    SoundSource* PlaySound(const std::string& name, const SoundOptions& options = {});
    void PlaySoundDelayed(const std::string& name, float delay, float volume = 1);
    /// Dies away slowly from its start on.
    SoundSource* PlaySoundWithFade(const std::string& name);
    /// One of "step01" to "step03": two digits, both ends may come.
    SoundSource* PlaySoundRangeMinMax(const std::string& name, int rangeMin, int rangeMax, const SoundOptions& options = {});
    /// One of so many that are numbered from 0: "step0", "step1" ...
    SoundSource* PlaySoundRangeMinMax(const std::string& name, int range, const SoundOptions& options = {});
    /// The same from `rangeMin` on; `rangeMax` itself never comes.
    SoundSource* PlaySoundRangeMinMaxWithPitch(const std::string& name, int rangeMin, int rangeMax, float volume, float pitch);
    void StopSound(std::string_view name);
    bool IsPlayingSound(std::string_view name) const;
    /// Asked for in this frame, and to be heard from its end on.
    bool IsStartingSound(std::string_view name) const;

    // Loops that lie under everything else
    void PlayAmbientSound(const std::string& name, float volume);
    void StopAmbientSounds();

    /// From where the object is, and with it. Its pitch is up to `randomPitchRange` higher or lower than usual. Null while sounds are off.
    SoundSource* Play3DSound(SceneObject& place, std::string_view name, float randomPitchRange, float spatialBlend, float volume);
    SoundSource* Play3DSound(SoundSource& source);

    // Music. Whatever starts or stops it ends the fades and delays before.
    void PlayMusic(const std::string& name, float volume, float startOffset = 0);
    /// What plays now goes on until then, and stays the last music by name.
    void PlayMusicDelayed(const std::string& name, float delay, float volume);
    /// Rises evenly, as if to full volume in `duration` seconds, and stays at `endVolume`.
    void FadeInMusic(const std::string& name, float duration, float endVolume, float offset = 0);
    /// To silence, then it stops.
    void FadeOutMusic(float duration);
    void StopMusic();
    void SetMusicVolume(float volume);
    float GetMusicVolume() const;
    bool IsFadingOutMusic() const { return fadingOut.IsRunning(); }
    bool IsFadingInMusic() const;
    /// Empty after a stop.
    const std::string& GetLastMusic() const { return lastMusic; }
    /// Seconds.
    float CurrentMusicOffset() const;

    /// Sounds, ambient loops and the music.
    void StopAllSources();

    /// While one of these lives nothing is heard: an ad or a video has the screen, and sounds of its own. Everything goes on meanwhile.
    class Silence {
    public:
        Silence() { Change(1); }
        ~Silence() { Change(-1); }
        Silence(const Silence&) = delete;

    private:
        static void Change(int by);
    };

    // The player's switches, kept at once
    void EnableSounds() { SwitchSounds(true); }
    void DisableSounds() { SwitchSounds(false); }
    void EnableMusics(float baseVolume);
    void DisableMusics();

    /// A scene has come with sounds of its own; those of the scene before go.
    void ReplaceSceneClips(std::vector<Ref<SoundClip>> newClips);

protected:
    void ReadMusicEnabled(bool defaultValue);

private:
    void AddClips(const std::vector<Ref<SoundClip>>& clips, const char* list);
    SoundClip* FindClip(std::string_view name) const;
    void SwitchSounds(bool on);
    void Mute();
    Routine PlayLater(std::string name, SoundOptions options);
    Routine PlayMusicLater(std::string name, float delay, float volume);
    Routine ForgetFadedMusic();

    std::map<std::string, Ref<SoundClip>, std::less<>> clipsByName;
    std::vector<Ref<SoundSource>> sources;
    std::vector<Ref<SoundSource>> ambients;  // those of the sources that play one
    Ref<SoundSource> music;
    std::string lastMusic;
    RoutineHandle delayedMusic, fadingOut;
    bool sourcesPaused = false;
    static inline int silences = 0;
};
