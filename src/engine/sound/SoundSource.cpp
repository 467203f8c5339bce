#include "engine/sound/SoundSource.h"

#include <algorithm>
#include <cmath>

#include "engine/sound/SoundSystem.h"

REGISTER(SoundSource) {
    FIELDS(clip, volume, pitch, pan, loop, mute, playOnEnable, spatialBlend, maximumDistance);
    METHODS(Play, Stop);
}
REGISTER(SoundListener) {}

void SoundListener::OnEnable() {
    SoundSystem::Current().Add(*this);
}
void SoundListener::OnDisable() {
    SoundSystem::Current().Remove(*this);
}

void SoundSource::OnEnable() {
    playing = fading = stopsAfterFade = false;  // a clone begins silent
    if (playOnEnable) Play();
}

void SoundSource::OnDisable() {
    Stop();
}

void SoundSource::Play() {
    if (!IsActiveAndEnabled() || !clip) return;
    if (playing) position = 0;
    reached.reset();
    playing = true;
    SoundSystem::Current().Start(*this);
}

void SoundSource::Stop() {
    position = 0;
    if (stopsAfterFade) volume = fadeFrom;
    fading = stopsAfterFade = false;
    if (!playing) return;
    playing = false;
    SoundSystem::Current().End(*this);
}

float SoundSource::PlaybackPosition() const {
    float length = clip ? clip->Length() : 0;
    float now = playing ? PositionAt(SoundSystem::Current().Now()) : position;
    return loop && length > 0 ? std::fmod(now, length) : std::min(now, length);
}

void SoundSource::SetPlaybackPosition(float seconds) {
    position = std::isfinite(seconds) ? std::max(0.0f, seconds) : 0;
    reached.reset();
    if (playing) SoundSystem::Current().Start(*this);  // the voice has to jump
}

void SoundSource::FadeTo(float newVolume, float seconds) {
    fadeFrom = volume;
    fadeTo = newVolume;
    fadeSeconds = seconds;
    fadeStart = SoundSystem::Current().Now();
    fading = true;
    stopsAfterFade = false;
}

void SoundSource::FadeOut(float seconds) {
    if (!playing) return;
    FadeTo(0, seconds);
    stopsAfterFade = true;
}

float SoundSource::PositionAt(double now) const {
    return position + static_cast<float>(now - reached.value_or(now)) * std::max(pitch, 0.01f);
}

void SoundSource::Advance(double now) {
    if (fading) {
        float part = fadeSeconds > 0 ? Scalar::Clamp01(static_cast<float>(now - fadeStart) / fadeSeconds) : 1;
        volume = Scalar::Lerp(fadeFrom, fadeTo, part);
        if (part >= 1) {
            fading = false;
            if (stopsAfterFade) return Stop();
        }
    }
    float length = clip ? clip->Length() : 0;
    position = PositionAt(now);
    reached = now;
    if (length <= 0 || (position >= length && !loop))
        Stop();
    else if (loop)
        position = std::fmod(position, length);
}
