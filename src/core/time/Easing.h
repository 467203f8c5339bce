#pragma once

/// Easing curves for animations that code drives: t time since the start, b start value, c total change, d total duration.
/// At 0 a curve gives b, at d it gives b + c; beyond that range the formula goes on. d must be positive.
namespace KDT::Math::KDTEasing {

using EaseFunction = float (*)(float t, float b, float c, float d);

float EaseNone(float t, float b, float c, float d);
float EaseInQuad(float t, float b, float c, float d);
float EaseOutQuad(float t, float b, float c, float d);
float EaseInOutQuad(float t, float b, float c, float d);
float EaseInCubic(float t, float b, float c, float d);
float EaseOutCubic(float t, float b, float c, float d);
float EaseInOutCubic(float t, float b, float c, float d);
float EaseInQuart(float t, float b, float c, float d);
float EaseInQuint(float t, float b, float c, float d);
float EaseOutQuint(float t, float b, float c, float d);
float EaseInOutSine(float t, float b, float c, float d);
/// Ends 0.001 c below b + c: the usual correction for its low end.
float EaseInExpo(float t, float b, float c, float d);
float EaseInOutCirc(float t, float b, float c, float d);
/// Overshoots by about a tenth before it settles.
float EaseOutBack(float t, float b, float c, float d);
float EaseInBounce(float t, float b, float c, float d);
float EaseOutBounce(float t, float b, float c, float d);

}  // namespace KDT::Math::KDTEasing

namespace Corvalen::Core::Easing {
using KDT::Math::KDTEasing::EaseFunction;
using KDT::Math::KDTEasing::EaseNone;
}  // namespace Corvalen::Core::Easing
