#pragma once

#include <string>

#include "config/texts/LocalizationManager.h"
#include "engine/device/Screen.h"

/// What pages are looked at on: short and long ones, a tablet, and the languages with the longest words.
struct Phone {
    const char* language;
    int width, height;

    /// Ends names of pictures.
    std::string Name() const { return std::string("_") + language + std::to_string(height); }
    void Use() const {
        Screen::SetSize(width, height);
        LocalizationManager::Instance()->ChangeLanguage(language);
    }
};
inline constexpr Phone phones[] = {{"en", 720, 1280}, {"de", 640, 960}, {"ru", 640, 960}, {"ru", 540, 1170}, {"en", 1200, 900}};
