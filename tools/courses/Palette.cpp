#include "Palette.h"

#include <fstream>
#include <sstream>
#include <stdexcept>

Palette::Palette(const std::string& assets, const std::string& land) : land(land) {
    for (const std::string& path : {assets + "/palette.txt", assets + "/courses/colors/" + land + ".txt"}) {
        std::ifstream file(path);
        if (!file) throw std::runtime_error(path + ": cannot be read");
        for (std::string line; std::getline(file, line);) {
            std::istringstream words(line);
            std::string name, value;
            if (!(words >> name >> value)) continue;
            if (const auto color = Color::Parse(value)) colors[name] = *color;
        }
    }
}

Color Palette::operator[](const std::string& name) const {
    const auto found = colors.find(name);
    if (found == colors.end()) throw std::runtime_error(land + " has no colour " + name);
    return found->second;
}

Color Palette::Or(const std::string& name, const Color& fallback) const {
    return colors.contains(name) ? colors.at(name) : fallback;
}
