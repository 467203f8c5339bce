#pragma once

/// Curves for movements that code drives: t time since the start, b start value, c total change, d total duration.
/// At 0 a curve gives b, at d it gives b + c. Nothing is clamped: beyond that range the formula goes on. d must be positive.
namespace Easing {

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
/// Lies 0.001 c low everywhere but at 0, so that it starts without a jump; ends at b + 0.999 c.
float EaseInExpo(float t, float b, float c, float d);
float EaseInOutCirc(float t, float b, float c, float d);
/// Overshoots by about a tenth before it settles.
float EaseOutBack(float t, float b, float c, float d);
float EaseInBounce(float t, float b, float c, float d);
float EaseOutBounce(float t, float b, float c, float d);

}  // namespace Easing
