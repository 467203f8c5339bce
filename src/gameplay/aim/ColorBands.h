#pragma once

#include <vector>

#include "engine/math/Color.h"

/// Holds up to this share, 0..1.
struct ColorPercentageKVP {
    float Percentage = 1;
    ::Color Color;
};

/// A colour for a share of 0..1: neighbouring bands fade into each other, others change at once.
class ColorBands {
public:
    std::vector<ColorPercentageKVP> colorPercentageValues;  // the lowest first
    float ChangeColorFadeTime = 0.3f;                       // seconds

    /// Chooses the band of the share; the last one when none reaches it.
    void Choose(float share);
    /// The first band, at once.
    void Reset();
    void Advance(float seconds);
    Color Now() const;

private:
    void Switch(int band, bool fades);
    Color ColorOf(int band) const;

    int current = 0, previous = 0;
    float fade = 1;  // 0 the previous one, 1 the current one
};
