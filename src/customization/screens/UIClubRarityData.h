#pragma once

#include "config/CustomizationEnumerations.h"
#include "engine/canvas/Sprite.h"
#include "engine/math/Color.h"

struct Club;

/// How the cards of one terrain and rarity look. Named "sand$premium".
class UIClubRarityData final : public Asset {
public:
    CustomizationItemRarity Rarity = CustomizationItemRarity::common;
    Color TitleOutline = Color::white;
    Color StatsPinFillColor = Color::white, StatsPinEmptyColor = Color::white;
    Color EmptyBarColor = Color::white, ExpOutlineColor = Color::white;  // of the bar of cards and its count
    Color TopAngleColor = Color::white;                                  // behind the club
    Color LockedTextColor = Color::white;
    Ref<Sprite> BgSprite;

    /// Plain white when nobody designed one.
    static const UIClubRarityData& Of(const Club& club);
};

/// The same for ball skins, trails and hole effects. Named after the rarity.
class UICustomizationData final : public Asset {
public:
    Color TitleTextColor = Color::white, LeftCornerColor = Color::white, TopCornerColor = Color::white;
    Ref<Sprite> BgSprite;

    static const UICustomizationData& Of(CustomizationItemRarity rarity);
};
