#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/math/Color.h"

/// The colours of one land, from the palette of the game: "fairway" is "forest-fairway" there.
class Palette {
public:
    Palette(const std::string& path, std::string land);

    /// Throws when the palette has no such colour.
    Color operator[](const std::string& name) const;
    Color Or(const std::string& name, const Color& fallback) const { return Find(name).value_or(fallback); }

private:
    std::optional<Color> Find(const std::string& name) const;

    std::map<std::string, Color> colors;
    std::string land;
};
