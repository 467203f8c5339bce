#include "promotions/displays/UIPromoConsecutivePurchase.h"

#include <algorithm>

#include "engine/objects/TypeInfo.h"

REGISTER(SpriteToLoad) {
    FIELDS(img, spriteName);
}
REGISTER(TextToResize) {
    FIELDS(text, maxSize);
}
REGISTER(UIPromoConsecutivePurchase) {
    FIELDS(spritesList, textList);
}

void UIPromoConsecutivePurchase::OnStart() {
    for (const SpriteToLoad& one : spritesList)
        if (one.img) one.img->SetSpriteNamed(one.spriteName);
    for (const auto& [text, maxSize] : textList)
        if (text) RectPlace::Of(text->Object()).SetWidth(std::min(text->PreferredWidth(), static_cast<float>(maxSize)));
}
