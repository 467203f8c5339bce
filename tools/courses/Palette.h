#pragma once

#include <map>
#include <string>

#include "engine/math/Color.h"

/// The colours of one land, from the palette of the game: "fairway" is "forest-fairway" there.
class Palette {
public:
    Palette(const std::string& path, std::string land);

    /// Throws when the palette has no such colour.
    Color operator[](const std::string& name) const;

private:
    std::map<std::string, Color> colors;
    std::string land;
};
