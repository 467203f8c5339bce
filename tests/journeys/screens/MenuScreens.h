#pragma once

#include <functional>
#include <initializer_list>
#include <vector>

/// Screens of one feature as they are opened in the game, for ScreenPictures. Each feature has a file beside this one:
///
///     static const MenuScreens shop = {
///         {"UIShopPage", [] { Menu::Open("UIShopPage"); }},
///         {"UIShopPage_boxes", [] { ... }},  // the same screen otherwise
///     };
class MenuScreens {
public:
    struct Screen {
        const char* name;
        std::function<void()> open;
    };

    MenuScreens(std::initializer_list<Screen> screens) { All().insert(All().end(), screens); }

    static std::vector<Screen>& All() {
        static std::vector<Screen> all;
        return all;
    }
};
