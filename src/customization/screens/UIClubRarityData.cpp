#include "customization/screens/UIClubRarityData.h"

#include "customization/clubs/Club.h"
#include "engine/data/Utf8.h"

REGISTER(UIClubRarityData) {
    Field("Rarity", &UIClubRarityData::Rarity);
    Field("TitleOutline", &UIClubRarityData::TitleOutline);
    Field("StatsPinFillColor", &UIClubRarityData::StatsPinFillColor);
    Field("StatsPinEmptyColor", &UIClubRarityData::StatsPinEmptyColor);
    Field("EmptyBarColor", &UIClubRarityData::EmptyBarColor);
    Field("ExpOutlineColor", &UIClubRarityData::ExpOutlineColor);
    Field("TopAngleColor", &UIClubRarityData::TopAngleColor);
    Field("LockedTextColor", &UIClubRarityData::LockedTextColor);
    Field("BgSprite", &UIClubRarityData::BgSprite);
}
REGISTER(UICustomizationData) {
    Field("TitleTextColor", &UICustomizationData::TitleTextColor);
    Field("LeftCornerColor", &UICustomizationData::LeftCornerColor);
    Field("TopCornerColor", &UICustomizationData::TopCornerColor);
    Field("BgSprite", &UICustomizationData::BgSprite);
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
