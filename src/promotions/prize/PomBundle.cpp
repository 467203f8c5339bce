#include "promotions/prize/PomBundle.h"

#include <algorithm>

#include "engine/objects/TypeInfo.h"

REGISTER(UIPOMItemData) {
    Field("SpriteBgName", &UIPOMItemData::SpriteBgName);
    Field("BgSpriteColor", &UIPOMItemData::BgSpriteColor);
    Field("FooterBgGradientColor", &UIPOMItemData::FooterBgGradientColor);
}
REGISTER(POMBundleContainer) {
    Field("header", &POMBundleContainer::header);
    Field("prize", &POMBundleContainer::prize);
    Field("treasure", &POMBundleContainer::treasure);
    Field("itemsContent", &POMBundleContainer::itemsContent);
    Field("itemsUIData", &POMBundleContainer::itemsUIData);
    Field("BarStartSeparatorColor", &POMBundleContainer::BarStartSeparatorColor);
    Field("BarEndSeparatorColor", &POMBundleContainer::BarEndSeparatorColor);
    Field("BarShadow", &POMBundleContainer::BarShadow);
    Field("MiddleGlowShadow", &POMBundleContainer::MiddleGlowShadow);
}
REGISTER(POMSeparator) {
    Field("MainColor", &POMSeparator::MainColor);
    Field("PrimaryShadow", &POMSeparator::PrimaryShadow);
    Field("SecondaryShadow", &POMSeparator::SecondaryShadow);
}

bool POMBundleContainer::Fits(size_t products) const {
    return header && prize && treasure && itemsContent.size() == products && itemsUIData.size() == products &&
           std::ranges::all_of(itemsContent, [](const Ref<SceneObject>& content) { return static_cast<bool>(content); });
}

void POMSeparator::SetupColor(const POMBundleContainer& bundle) {
    MainColor->SetColors(bundle.BarStartSeparatorColor, bundle.BarEndSeparatorColor);
    PrimaryShadow->SetColor(bundle.BarShadow);
    Color second = bundle.BarShadow;
    second.a = 106 / 255.0f;
    SecondaryShadow->SetColor(second);
}
