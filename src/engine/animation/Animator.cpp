#include "engine/animation/Animator.h"

#include <algorithm>
#include <sstream>

#include "engine/animation/AnimationSystem.h"
#include "engine/data/Log.h"
#include "engine/objects/Fault.h"

REGISTER(AnimatorTransition) {
    FIELDS(to, on, when, atEnd, fade);
}
REGISTER(AnimatorState) {
    FIELDS(name, clip, speed, ways, entered, left);
}
REGISTER(AnimatorController) {
    FIELDS(states, any);
}
REGISTER(Animator) {
    FIELDS(controller, speed);
    METHODS(SetTrigger);
}

const AnimatorState* AnimatorController::Find(std::string_view state) const {
    auto found = std::ranges::find(states, state, &AnimatorState::name);
    return found == states.end() ? nullptr : &*found;
}

void Animator::OnEnable() {
    AnimationSystem::Current().Add(*this);
    Begin();
}

void Animator::OnDisable() {
    AnimationSystem::Current().Remove(*this);
    current = before = -1;
    triggers.clear();
    switches.clear();
}

void Animator::SetController(AnimatorController* newController) {
    if (controller == newController) return;
    current = before = -1;
    triggers.clear();
    switches.clear();
    controller = newController;
    writer->Forget();
    if (IsActiveAndEnabled()) Begin();
}

std::vector<AnimationClip*> Animator::Clips() const {
    std::vector<AnimationClip*> clips;
    if (!controller) return clips;
    for (const AnimatorState& state : controller->states)
        if (state.clip && std::ranges::find(clips, state.clip.Get()) == clips.end()) clips.push_back(state.clip.Get());
    return clips;
}

void Animator::SetTrigger(const std::string& name) {
    triggers[name] = true;
}
void Animator::ResetTrigger(const std::string& name) {
    triggers.erase(name);
}
void Animator::SetBool(const std::string& name, bool on) {
    switches[name] = on;
}

bool Animator::GetBool(const std::string& name) const {
    auto found = switches.find(name);
    return found != switches.end() && found->second;
}

// States

const AnimatorState* Animator::Current() const {
    return controller && current >= 0 && static_cast<size_t>(current) < controller->states.size()
               ? &controller->states[static_cast<size_t>(current)]
               : nullptr;
}

const std::string& Animator::CurrentState() const {
    static const std::string none;
    const AnimatorState* state = Current();
    return state ? state->name : none;
}

float Animator::NormalizedTime() const {
    const AnimatorState* state = Current();
    float length = state && state->clip ? state->clip->length : 0;
    return length > 0 ? time / length : 1;
}

int Animator::IndexOf(std::string_view state) const {
    if (controller)
        for (size_t i = 0; i < controller->states.size(); i++)
            if (controller->states[i].name == state) return static_cast<int>(i);
    return -1;
}

int Animator::HashOf(std::string_view state) {
    uint32_t hash = 2166136261u;
    for (unsigned char c : state) hash = (hash ^ c) * 16777619u;
    return static_cast<int>(hash);
}

bool Animator::Play(std::string_view state, float normalizedTime) {
    int index = IndexOf(state);
    if (index < 0) {
        Log::Warning("{} has no animator state \"{}\"", ObjectName(), state);
        return false;
    }
    Enter(index, normalizedTime, 0);
    return true;
}

bool Animator::Play(int stateHash, float normalizedTime) {
    if (controller)
        for (const AnimatorState& state : controller->states)
            if (HashOf(state.name) == stateHash) return Play(state.name, normalizedTime);
    Log::Warning("{} has no animator state with the number {}", ObjectName(), stateHash);
    return false;
}

void Animator::Begin() {
    if (current < 0 && controller && !controller->states.empty()) Enter(0, 0, 0);
}

void Animator::Enter(int state, float normalizedTime, float fadeSeconds) {
    const AnimatorState* old = Current();
    std::string oldName = old ? old->name : "", oldCall = old ? old->left : "";
    before = fadeSeconds > 0 ? current : -1;
    timeBefore = time;
    fade = fadeSeconds;
    faded = 0;
    current = state;
    const AnimatorState& now = *Current();
    time = now.clip ? normalizedTime * now.clip->length : 0;
    fresh = true;
    std::string newName = now.name, newCall = now.entered;

    // Those who hear of it may jump on into another state, or take the animator away.
    Ref<Animator> self = this;
    if (!oldName.empty()) {
        if (!oldCall.empty()) Object().Send(oldCall);
        if (self) StateLeft.Raise(oldName);
    }
    if (!self || current != state) return;
    if (!newCall.empty()) Object().Send(newCall);
    if (self) StateEntered.Raise(newName);
}

bool Animator::HasEnded() const {
    const AnimatorState* state = Current();
    return !state->clip || time >= state->clip->length;
}

bool Animator::IsOpen(const AnimatorTransition& way) const {
    if (!way.on.empty() && !triggers.contains(way.on)) return false;
    std::istringstream conditions(way.when);
    for (std::string condition; conditions >> condition;) {
        bool wanted = condition[0] != '!';
        if (GetBool(wanted ? condition : condition.substr(1)) != wanted) return false;
    }
    bool waits = way.atEnd || (way.on.empty() && way.when.empty());
    return !waits || HasEnded();
}

const AnimatorTransition* Animator::FindWay() const {
    for (const AnimatorTransition& way : controller->any)
        if ((way.to != CurrentState() || !way.on.empty()) && IsOpen(way)) return &way;
    for (const AnimatorTransition& way : Current()->ways)
        if (IsOpen(way)) return &way;
    return nullptr;
}

void Animator::Write() {
    auto add = [&](int index, float played, float weight) {
        if (index < 0 || static_cast<size_t>(index) >= controller->states.size()) return;
        const Ref<AnimationClip>& clip = controller->states[static_cast<size_t>(index)].clip;
        if (clip) writer->Add(*clip, clip->PlaceAt(played), weight);
    };
    add(before, timeBefore, 1);
    add(current, time, before >= 0 && fade > 0 ? faded / fade : 1);
    writer->Write(Object());
}

void Animator::Update(float seconds) {
    Begin();
    if (Current()) Advance(seconds);
}

void Animator::Advance(float seconds) {
    if (!Current()) return;
    Ref<Animator> self = this;
    constexpr int mostStepsAtOnce = 8;  // through states without a clip
    for (int i = 0; i < mostStepsAtOnce; i++) {
        const AnimatorTransition* way = FindWay();
        if (!way) break;
        int next = IndexOf(way->to);
        if (!way->on.empty()) triggers.erase(way->on);
        if (next < 0) {
            Log::Warning("{}: a way leads to the state \"{}\", which isn't there", controller->name, way->to);
            break;
        }
        Enter(next, 0, way->fade);
        if (!self || !Current()) return;
    }

    const AnimatorState& state = *Current();
    float from = time;
    bool first = std::exchange(fresh, false);
    if (!first) time += seconds * speed * state.speed;
    if (before >= 0) {
        timeBefore += seconds * speed;
        faded += seconds;
        if (faded >= fade) before = -1;
    }
    std::vector<ClipEvent> due = state.clip ? state.clip->EventsBetween(from, time, first) : std::vector<ClipEvent>();
    Write();
    for (ClipEvent& event : due) {
        if (!self) return;
        if (!event.call.target) event.call.target = &Object();
        Guard("An animation event", *this, [&] { event.call.Invoke(); });
    }
}
