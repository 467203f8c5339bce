#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Clip.h"
#include "engine/animation/Pose.h"
#include "engine/objects/Component.h"
#include "engine/objects/SceneObject.h"

/// One way from a state to another.
///
///     <go to="Enter" on="EntranceTrigger"/>      as soon as the trigger is set; the trigger is used up
///     <go to="Idle" when="ExitEnded" fade="0.1"/>  while the switch is on ("!ExitEnded": off)
///     <go to="Idle"/>                            when the clip has ended
struct AnimatorTransition {
    std::string to;
    std::string on;      // a trigger
    std::string when;    // switches that must be on, or off with "!" in front; several with spaces
    bool atEnd = false;  // only once the clip has ended; always so without `on` and `when`
    float fade = 0;      // seconds
};

struct AnimatorState {
    std::string name;
    Ref<AnimationClip> clip;  // none: the state stands still and has ended at once
    float speed = 1;
    std::vector<AnimatorTransition> ways;
    std::string entered, left;  // methods to call on the object's components
};

/// A graph of states that designers made. The first state is where it begins; transitions of `any` apply in every state, before its own.
///
///     <AnimatorController name="OfferBadge">
///       <any><go to="Idle" on="ForceIdle"/></any>
///       <states>
///         <state name="Idle" clip="badgeIdle"/>
///         <state name="Entering" clip="badgeFromRight"><ways><go to="Idle"/></ways></state>
///       </states>
///     </AnimatorController>
class AnimatorController final : public Asset {
public:
    std::vector<AnimatorState> states;
    std::vector<AnimatorTransition> any;

    const AnimatorState* Find(std::string_view state) const;
};

/// Runs the states of a controller on its object.
class Animator final : public Component {
public:
    Ref<AnimatorController> controller;
    float speed = 1;

    /// Leaves the current state and begins in the first one of the new graph. Triggers and switches are forgotten.
    void SetController(AnimatorController* controller);
    /// Each clip once, in the order of the states.
    std::vector<AnimationClip*> Clips() const;

    // What transitions ask for
    void SetTrigger(const std::string& name);
    void ResetTrigger(const std::string& name);
    void SetBool(const std::string& name, bool on);
    bool GetBool(const std::string& name) const;

    // The current state
    /// Empty without a controller.
    const std::string& CurrentState() const;
    int CurrentStateHash() const { return HashOf(CurrentState()); }
    bool IsIn(std::string_view state) const { return CurrentState() == state; }
    /// 1 at the end of the first run; goes on growing in loops.
    float NormalizedTime() const;

    /// Jumps into a state, also the current one. False, and a log line, when there is none of that name.
    bool Play(std::string_view state, float normalizedTime = 0);
    bool Play(int stateHash, float normalizedTime = 0);
    /// Moves on by so many seconds and writes the pose at once; 0 only writes it. Also on an inactive object.
    void Update(float seconds);

    /// The same number for the same name, on every machine.
    static int HashOf(std::string_view state);

    Event<std::string> StateEntered;
    Event<std::string> StateLeft;

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class AnimationSystem;
    const AnimatorState* Current() const;
    int IndexOf(std::string_view state) const;
    void Begin();
    void Enter(int state, float normalizedTime, float fade);
    void Advance(float seconds);
    bool HasEnded() const;
    const AnimatorTransition* FindWay() const;
    bool IsOpen(const AnimatorTransition& way) const;
    void Write();

    std::map<std::string, bool, std::less<>> triggers, switches;
    int current = -1, before = -1;   // indices of states; `before` while it fades out
    float time = 0, timeBefore = 0;  // that their clips have run
    float fade = 0, faded = 0;       // seconds
    bool fresh = true;
    NotCloned<PoseWriter> writer;
};
