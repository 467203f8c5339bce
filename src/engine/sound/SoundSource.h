#pragma once

#include <optional>

#include "engine/objects/Component.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/SoundClip.h"

/// Plays one clip at a time from where its object is. There may be any number of them: the loudest are heard.
///
/// All fields may be changed while it plays.
class SoundSource final : public Component {
public:
    Ref<SoundClip> clip;  // none: silence
    float volume = 1;     // held within 0..1 when it is heard
    float pitch = 1;      // speed; 2 is an octave higher
    float pan = 0;        // -1 left, 1 right; of a sound without a place
    bool loop = false;
    bool mute = false;
    bool playOnEnable = false;
    float spatialBlend = 0;       // 0 the same everywhere, 1 from where the object is
    float maximumDistance = 100;  // where it fades to nothing; the nearest tenth has full volume

    /// From its playback position; from the start when it plays already.
    void Play();
    /// Back to the start.
    void Stop();
    bool IsPlaying() const { return playing; }

    /// Seconds into the clip.
    float PlaybackPosition() const;
    /// Before Play: where it will begin.
    void SetPlaybackPosition(float seconds);

    /// Changes the volume evenly over so many real seconds.
    void FadeTo(float volume, float seconds);
    /// Fades to nothing, then stops; the volume is as before afterwards.
    void FadeOut(float seconds);
    bool IsFading() const { return fading; }

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class SoundSystem;
    void Advance(double now);
    float PositionAt(double now) const;

    bool playing = false, fading = false, stopsAfterFade = false;
    float position = 0;
    // When `position` held, on the clock of the sound system. None until the next drawing, which gives the sound its voice: a frame that
    // takes long must not cost its beginning.
    std::optional<double> reached;
    float fadeFrom = 0, fadeTo = 0, fadeSeconds = 0;
    double fadeStart = 0;
};

/// The ears: on the camera that the player looks through.
class SoundListener final : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
};
