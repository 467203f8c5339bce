#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/objects/Ref.h"

class AnimationClip;
class SceneObject;
struct ClipTrack;

/// Writes the values of clips into the objects that they move, and remembers where each track leads.
class PoseWriter {
public:
    PoseWriter();
    PoseWriter(PoseWriter&&) noexcept;
    PoseWriter& operator=(PoseWriter&&) noexcept;
    ~PoseWriter();

    /// Poses are collected and written together: a later one covers an earlier one by its weight.
    void Add(const AnimationClip& clip, float time, float weight = 1);
    void Write(SceneObject& root);
    /// Objects below the root were exchanged: look for them again.
    void Forget();

private:
    struct Target;
    struct Value;
    Target* Find(SceneObject& root, const ClipTrack& track);

    struct State;
    std::unique_ptr<State> state;
};
