#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/math/Vector.h"
#include "engine/objects/Asset.h"
#include "engine/objects/CallByName.h"

enum class ClipEnd {
    Hold,  // stops and leaves the last pose
    Loop,
    PingPong,  // forwards and backwards, for ever
};
VALUE_NAMES(ClipEnd, Hold, Loop, PingPong)

/// One key of a track. What is written after the value says how the movement from the key before arrives here:
/// nothing or Smooth (slows down where the direction changes), Linear, Hold (jumps), or a function of Easing such as OutBack.
struct ClipKey {
    float time = 0;
    Vector4 value;
    std::string text;  // for values that aren't numbers
    float (*ease)(float t, float b, float c, float d) = nullptr;
    enum Arrival : uint8_t { Smooth, Linear, Hold, Eased } arrival = Smooth;
    Vector4 slope;
};

/// How one value of one object moves.
///
///     <track path="Panel/Title" what="scale" keys="0 0, 0.2 1.15 OutQuad, 0.3 1"/>
///
/// `path` leads from the player's object to the one that moves; empty is the object itself.
/// `what` is `active`, `rotation` (Euler degrees), `scale`, one part of them such as `rotation.z`, or a field that a component of the
/// object has registered: `alpha`, `colour`, `sprite`, `UIRect.offset`. `position` is such a field where one has it, else the object's
/// local position.
struct ClipTrack {
    std::string path, what;
    std::vector<ClipKey> keys;
    enum Kind : uint8_t { Numbers, Colour, Text } kind = Numbers;
    int parts = 1;  // of the value

    void SetKeys(const std::string& text);
    /// The value at a time; text tracks give the text of the last key that was reached.
    Vector4 At(float time) const;
    const std::string& TextAt(float time) const;
};

/// Calls a method by name on the components of the object that plays the clip.
///
///     <event time="0.4" call="ShakeCamera(2)"/>
struct ClipEvent {
    float time = 0;
    NamedCall call;
};

/// A movement that designers made: `assets/clips/*.xml`. Shared by everybody who plays it.
///
///     <AnimationClip name="boxOpen" end="Hold">
///       <tracks> <track .../> </tracks>
///       <events> <event .../> </events>
///     </AnimationClip>
class AnimationClip final : public Asset {
public:
    float length = 0;  // seconds; 0 in the text means up to the last key or event
    ClipEnd end = ClipEnd::Hold;
    std::vector<ClipTrack> tracks;
    std::vector<ClipEvent> events;

    void OnLoaded() override;

    /// Also for everybody who plays the clip already.
    void AddEvent(float time, std::string method, CallArgument argument = {});

    /// Where a clip that has run for so long stands; loops start again.
    float PlaceAt(float played) const;
    /// The events on the way from one running time to another, in their order; the one at `from` only `withStart`.
    std::vector<ClipEvent> EventsBetween(float from, float to, bool withStart) const;
};
