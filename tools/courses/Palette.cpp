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

Color Palette::operator[](const std::string& name) const {
    auto found = colors.find(land + "-" + name);
    if (found == colors.end()) found = colors.find(name);
    if (found == colors.end()) throw std::runtime_error("the palette has no " + land + "-" + name);
    return found->second;
}
