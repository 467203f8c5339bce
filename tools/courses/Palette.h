#pragma once

#include <map>
#include <string>

#include "engine/math/Color.h"

/// The colours of one land (assets/courses/colors/), and those of the game's palette that it has no others for.
class Palette {
public:
    Palette(const std::string& assets, const std::string& land);

    /// Throws when there is no such colour.
    Color operator[](const std::string& name) const;
    Color Or(const std::string& name, const Color& fallback) const;

private:
    std::map<std::string, Color> colors;
    std::string land;
};
