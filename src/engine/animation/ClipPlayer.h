#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Clip.h"
#include "engine/animation/Pose.h"
#include "engine/objects/Component.h"
#include "engine/objects/SceneObject.h"

/// Where a player stands in one of its clips.
struct ClipState {
    std::string name;  // under which the player knows the clip
    Ref<AnimationClip> clip;
    float time = 0;   // seconds; may be written at any moment
    float speed = 1;  // 0 lets code move the time; below 0 runs backwards

    float Length() const { return clip ? clip->length : 0; }
    float NormalizedTime() const { return Length() > 0 ? time / Length() : 0; }
    void SetNormalizedTime(float part) {
        time = part * Length();
        finished = false;
    }

private:
    friend class ClipPlayer;
    bool playing = false;
    bool fresh = true;           // its first picture hasn't been shown yet
    bool finished = false;       // ran to its end: the next Play begins anew
    float weight = 1, fade = 0;  // change of the weight in a second
};

/// Plays named clips on its object and what hangs below it.
///
/// Clips are evaluated after all frame calls and waits: what a clip moves belongs to the clip while it plays, and to the code afterwards.
/// A clip that has ended leaves its last pose and is no longer playing.
class ClipPlayer final : public Component {
public:
    std::vector<Ref<AnimationClip>> clips;  // those it starts with
    Ref<AnimationClip> clip;                // the default one
    bool playOnEnable = false;              // the default clip, each time the object is shown

    // Clips
    /// The default clip; the first of `clips` when none was chosen. Null when there is none.
    AnimationClip* DefaultClip();
    /// Under its own name or another one; an earlier clip of that name goes.
    void AddClip(AnimationClip& clip, std::string name = {});
    int ClipCount();
    /// Null when it has no clip of this name. Without a name: the default clip's.
    ClipState* State(std::string_view name = {});
    float Length(std::string_view name = {});

    // Playing; without a name the default clip is meant. False when there is no such clip or the object is inactive.
    /// Other clips stop. One that plays already goes on as it is.
    bool Play(std::string_view name = {});
    /// From its start, also when it plays already.
    bool Restart(std::string_view name = {});
    /// Blends from what plays now into this clip.
    bool CrossFade(std::string_view name, float seconds = 0.3f);
    /// Ends without touching the pose; the next Play begins at the start.
    void Stop();
    void Stop(std::string_view name);
    void Rewind();
    void Rewind(std::string_view name);
    bool IsPlaying() const;
    bool IsPlaying(std::string_view name);

    // Poses, at once; also on an inactive object and while it is switched off
    /// What the playing clips say right now.
    void Sample();
    /// The pose at a time of a clip (held within its length), without playing it.
    void SampleAt(std::string_view name, float seconds);
    void SampleAtNormalized(std::string_view name, float part);
    /// The first picture of the default clip, with everything stopped.
    void Reset();

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class AnimationSystem;
    void Gather();
    void Advance(float seconds);
    void Write();
    bool CanPlay(const ClipState* state) const;
    void Begin(ClipState& state);

    NotCloned<std::vector<ClipState>> states;  // those that began last stand last
    NotCloned<PoseWriter> writer;
    NotCloned<bool> gathered;
};
