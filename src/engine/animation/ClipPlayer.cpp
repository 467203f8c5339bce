#include "engine/animation/ClipPlayer.h"

#include <algorithm>

#include "engine/animation/AnimationSystem.h"
#include "engine/objects/Fault.h"

REGISTER(ClipPlayer) {
    FIELDS(clips, clip, playOnEnable);
}

void ClipPlayer::OnEnable() {
    AnimationSystem::Current().Add(*this);
    if (playOnEnable) Restart();
}

void ClipPlayer::OnDisable() {
    AnimationSystem::Current().Remove(*this);
    Stop();
}

// Clips

void ClipPlayer::Gather() {
    if (*gathered) return;
    *gathered = true;
    if (clip) AddClip(*clip);
    for (const Ref<AnimationClip>& each : clips)
        if (each && each != clip) AddClip(*each);
}

AnimationClip* ClipPlayer::DefaultClip() {
    if (clip) return clip.Get();
    for (const Ref<AnimationClip>& each : clips)
        if (each) return each.Get();
    return nullptr;
}

void ClipPlayer::AddClip(AnimationClip& newClip, std::string name) {
    Gather();
    if (name.empty()) name = newClip.name;
    std::erase_if(*states, [&](const ClipState& state) { return state.name == name; });
    ClipState& state = states->emplace_back();
    state.name = std::move(name);
    state.clip = &newClip;
    if (!DefaultClip()) clip = &newClip;
}

int ClipPlayer::ClipCount() {
    Gather();
    return static_cast<int>(states->size());
}

ClipState* ClipPlayer::State(std::string_view name) {
    Gather();
    if (name.empty()) {
        AnimationClip* wanted = DefaultClip();
        auto state = std::ranges::find_if(*states, [&](const ClipState& each) { return wanted && each.clip == wanted; });
        return state == states->end() ? nullptr : &*state;
    }
    auto state = std::ranges::find(*states, name, &ClipState::name);
    return state == states->end() || !state->clip ? nullptr : &*state;
}

float ClipPlayer::Length(std::string_view name) {
    ClipState* state = State(name);
    return state ? state->Length() : 0;
}

// Playing

bool ClipPlayer::CanPlay(const ClipState* state) const {
    return state && IsActiveAndEnabled();
}

void ClipPlayer::Begin(ClipState& state) {
    if (state.finished) state.time = state.speed < 0 ? state.Length() : 0;
    if (state.speed < 0 && state.time <= 0) state.time = state.Length();
    state.finished = false;
    state.playing = state.fresh = true;
    state.weight = 1;
    state.fade = 0;
    writer->Forget();
}

bool ClipPlayer::Play(std::string_view name) {
    ClipState* state = State(name);
    if (!CanPlay(state)) return false;
    for (ClipState& other : *states)
        if (&other != state && other.playing) {
            other.playing = false;
            other.time = 0;
        }
    if (!state->playing) Begin(*state);
    return true;
}

bool ClipPlayer::Restart(std::string_view name) {
    ClipState* state = State(name);
    if (!CanPlay(state)) return false;
    state->playing = false;
    state->finished = true;
    return Play(state->name);
}

bool ClipPlayer::CrossFade(std::string_view name, float seconds) {
    ClipState* state = State(name);
    if (!CanPlay(state)) return false;
    bool alone = std::ranges::none_of(*states, [&](const ClipState& other) { return &other != state && other.playing; });
    if (state->playing || alone || seconds <= 0) return Play(name);
    Begin(*state);
    state->weight = 0;
    state->fade = 1 / seconds;
    std::rotate(states->begin() + (state - states->data()), states->begin() + (state - states->data()) + 1,
                states->end());  // covers the others
    return true;
}

void ClipPlayer::Stop() {
    for (ClipState& state : *states)
        if (state.playing) {
            state.playing = false;
            state.time = 0;
        }
}

void ClipPlayer::Stop(std::string_view name) {
    ClipState* state = State(name);
    if (!state || !state->playing) return;
    state->playing = false;
    state->time = 0;
}

void ClipPlayer::Rewind() {
    Gather();
    for (ClipState& state : *states) {
        state.time = 0;
        state.finished = false;
    }
}

void ClipPlayer::Rewind(std::string_view name) {
    if (ClipState* state = State(name)) {
        state->time = 0;
        state->finished = false;
    }
}

bool ClipPlayer::IsPlaying() const {
    return std::ranges::any_of(*states, [](const ClipState& state) { return state.playing; });
}

bool ClipPlayer::IsPlaying(std::string_view name) {
    ClipState* state = State(name);
    return state && state->playing;
}

// Poses

void ClipPlayer::Write() {
    for (const ClipState& state : *states)
        if (state.playing && state.clip) writer->Add(*state.clip, state.clip->PlaceAt(state.time), state.weight);
    writer->Write(Object());
}

void ClipPlayer::Sample() {
    Write();
}

void ClipPlayer::SampleAt(std::string_view name, float seconds) {
    ClipState* state = State(name);
    if (!state) return;
    writer->Forget();
    writer->Add(*state->clip, std::clamp(seconds, 0.0f, state->Length()));
    writer->Write(Object());
}

void ClipPlayer::SampleAtNormalized(std::string_view name, float part) {
    SampleAt(name, part * Length(name));
}

void ClipPlayer::Reset() {
    Stop();
    Rewind();
    SampleAt({}, 0);
}

void ClipPlayer::Advance(float seconds) {
    if (!IsPlaying()) return;
    std::vector<ClipEvent> due;
    bool covered = false;
    for (ClipState& state : *states) {
        if (!state.playing || !state.clip) continue;
        float before = state.time;
        bool first = std::exchange(state.fresh, false);
        if (!first) {
            state.time += state.speed * seconds;
            state.weight = std::min(1.0f, state.weight + state.fade * seconds);
        }
        if (state.fade > 0 && state.weight >= 1) covered = true;
        if (state.clip->end == ClipEnd::Hold) state.time = std::clamp(state.time, 0.0f, state.Length());
        for (ClipEvent& event : state.clip->EventsBetween(before, state.time, first)) due.push_back(std::move(event));
    }
    Write();
    for (ClipState& state : *states) {
        if (!state.playing) continue;
        if (!state.clip) {
            state.playing = false;
        } else if (covered && state.fade <= 0) {
            state.playing = false;
            state.time = 0;
        } else if (state.clip->end == ClipEnd::Hold &&
                   ((state.speed > 0 && state.time >= state.Length()) || (state.speed < 0 && state.time <= 0))) {
            state.playing = false;
            state.finished = true;
        }
        if (covered && state.playing) state.fade = 0;
    }

    Ref<ClipPlayer> self = this;  // events may do anything
    for (ClipEvent& event : due) {
        if (!self) return;
        if (!event.call.target) event.call.target = &Object();
        Guard("An animation event", *this, [&] { event.call.Invoke(); });
    }
}
