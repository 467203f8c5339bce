#include "promotions/prize/PomBundle.h"

#include <algorithm>

#include "engine/objects/TypeInfo.h"

REGISTER(UIPOMItemData) {
    FIELDS(SpriteBgName, BgSpriteColor, FooterBgGradientColor);
}
REGISTER(POMBundleContainer) {
    FIELDS(header, prize, treasure, itemsContent, itemsUIData, BarStartSeparatorColor, BarEndSeparatorColor, BarShadow, MiddleGlowShadow);
}
REGISTER(POMSeparator) {
    FIELDS(MainColor, PrimaryShadow, SecondaryShadow);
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
