#include "customization/screens/UIClubRarityData.h"

#include "config/TerrainType.h"
#include "customization/clubs/Club.h"
#include "engine/data/Utf8.h"

REGISTER(UIClubRarityData) {
    FIELDS(Rarity, TitleOutline, StatsPinFillColor, StatsPinEmptyColor, EmptyBarColor, ExpOutlineColor, TopAngleColor, LockedTextColor,
           BgSprite);
}
REGISTER(UICustomizationData) {
    FIELDS(TitleTextColor, LeftCornerColor, TopCornerColor, BgSprite);
}

namespace {

template <typename T>
const T& FindOrPlain(const std::string& name) {
    static const T plain;
    const T* found = Assets::Find<T>(name);
    return found ? *found : plain;
}

}  // namespace

const UIClubRarityData& UIClubRarityData::Of(const Club& club) {
    return FindOrPlain<UIClubRarityData>(std::string(Name(club.Terrain())) + "$" + std::string(Name(club.Config->Rarity)));
}

const UICustomizationData& UICustomizationData::Of(CustomizationItemRarity rarity) {
    return FindOrPlain<UICustomizationData>(std::string(Name(rarity)));
}
