#pragma once

#include <string>
#include <vector>

#include "engine/canvas/Effects.h"
#include "engine/canvas/ImageView.h"
#include "engine/objects/SceneObject.h"

/// The colours of the card of one product.
struct UIPOMItemData {
    std::string SpriteBgName = "promo_tile_blue";
    Color BgSpriteColor{1, 1, 1, 1}, FooterBgGradientColor{1, 1, 1, 1};  // of the card, and of the glow behind its picture
};

/// What the layout of a prize promotion brings to its section in the shop.
class POMBundleContainer final : public Component {
public:
    Ref<SceneObject> header, prize;
    Ref<SceneObject> treasure;                   // the prize once more, while it waits to be claimed
    std::vector<Ref<SceneObject>> itemsContent;  // a picture for each product
    std::vector<UIPOMItemData> itemsUIData;
    Color BarStartSeparatorColor{1, 1, 1, 1}, BarEndSeparatorColor{1, 1, 1, 1}, BarShadow{0, 0, 0, 0.3f}, MiddleGlowShadow{1, 1, 1, 1};

    /// Whether it is made for that many products.
    bool Fits(size_t products) const;
};

/// A bar between the parts of the section, in the colours of the promotion.
class POMSeparator final : public Component {
public:
    Ref<TextGradient> MainColor;
    Ref<ImageView> PrimaryShadow, SecondaryShadow;

    void SetupColor(const POMBundleContainer& bundle);
};
