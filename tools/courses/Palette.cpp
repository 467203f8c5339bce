#include "Palette.h"

#include <fstream>
#include <sstream>
#include <stdexcept>

Palette::Palette(const std::string& path, std::string land) : land(std::move(land)) {
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        std::istringstream words(line);
        std::string name, value;
        if (!(words >> name >> value)) continue;
        if (const auto color = Color::Parse(value)) colors[name] = *color;
    }
}

std::optional<Color> Palette::Find(const std::string& name) const {
    auto found = colors.find(land + "-" + name);
    if (found == colors.end()) found = colors.find(name);
    return found == colors.end() ? std::nullopt : std::optional(found->second);
}

Color Palette::operator[](const std::string& name) const {
    const std::optional<Color> color = Find(name);
    if (!color) throw std::runtime_error("the palette has no " + land + "-" + name);
    return *color;
}
