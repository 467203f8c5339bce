#pragma once

/// Random numbers around a middle value, from the source that everybody shares.
namespace GaussianRandom {

/// Mean 0, deviation 1.
float NextGaussian();
float NextGaussian(float mean, float stddev);
/// Around the middle of the range, with a twentieth of it as deviation; never outside.
float NextGaussianClamped(float min, float max);
int NextGaussianClamped(int min, int max);

}  // namespace GaussianRandom
