#include "promotions/displays/UIPromoConsecutivePurchase.h"

#include <algorithm>

#include "engine/objects/TypeInfo.h"

REGISTER(SpriteToLoad) {
    Field("img", &SpriteToLoad::img);
    Field("spriteName", &SpriteToLoad::spriteName);
}
REGISTER(TextToResize) {
    Field("text", &TextToResize::text);
    Field("maxSize", &TextToResize::maxSize);
}
REGISTER(UIPromoConsecutivePurchase) {
    Field("spritesList", &UIPromoConsecutivePurchase::spritesList);
    Field("textList", &UIPromoConsecutivePurchase::textList);
}

void UIPromoConsecutivePurchase::OnStart() {
    for (const SpriteToLoad& one : spritesList)
        if (one.img) one.img->SetSpriteNamed(one.spriteName);
    for (const auto& [text, maxSize] : textList)
        if (text) RectPlace::Of(text->Object()).SetWidth(std::min(text->PreferredWidth(), static_cast<float>(maxSize)));
}
