#include "gameplay/aim/ColorBands.h"

#include <algorithm>
#include <cstdlib>

#include "engine/objects/TypeInfo.h"

REGISTER(ColorPercentageKVP) {
    FIELDS(Percentage, Color);
}
REGISTER(ColorBands) {
    FIELDS(colorPercentageValues, ChangeColorFadeTime);
}

void ColorBands::Choose(float share) {
    if (colorPercentageValues.empty()) return;
    auto found = std::ranges::find_if(colorPercentageValues, [&](const ColorPercentageKVP& band) { return band.Percentage >= share; });
    const auto last = static_cast<int>(colorPercentageValues.size()) - 1;
    const int band = std::min(static_cast<int>(found - colorPercentageValues.begin()), last);
    if (band != current) Switch(band, std::abs(band - current) == 1);
}

void ColorBands::Reset() {
    Switch(0, false);
}

void ColorBands::Switch(int band, bool fades) {
    previous = current;
    current = band;
    fade = fades ? 0.0f : 1.0f;
}

void ColorBands::Advance(float seconds) {
    fade = ChangeColorFadeTime > 0 ? std::min(1.0f, fade + seconds / ChangeColorFadeTime) : 1.0f;
}

Color ColorBands::ColorOf(int band) const {
    const auto index = static_cast<size_t>(band);
    return index < colorPercentageValues.size() ? colorPercentageValues[index].Color : Color::white;
}

Color ColorBands::Now() const {
    return Color::Lerp(ColorOf(previous), ColorOf(current), fade);
}
