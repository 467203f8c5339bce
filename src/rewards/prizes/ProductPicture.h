#pragma once

#include <string>

#include "config/CustomizationEnumerations.h"

class Sprite;

/// How something that players own is shown where prizes are listed.
struct ProductPicture {
    Sprite* sprite = nullptr;                                          // null while its picture isn't loaded, and for unknown products
    std::string name;                                                  // empty for those that a number says enough about
    CustomizationItemRarity rarity = CustomizationItemRarity::common;  // whose colour it has
    bool isCurrency = false;
    bool isComing = false;  // the picture, with its pack or model

    /// Many coins or gems are a larger pile.
    static ProductPicture Of(int productId, int amount = 1);

    /// "1,500 Coins", "x5 Daisy"; of a single thing the name alone. Nothing about what this version of the game doesn't know.
    std::string Describe(int amount) const;
};
