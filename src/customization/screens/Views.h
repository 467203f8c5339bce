#pragma once

#include <string>

#include "config/CustomizationEnumerations.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Effects.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "engine/data/Utf8.h"

/// For widgets of which each layout leaves out other parts: what isn't there is left alone.
namespace Views {

inline void Show(const Ref<SceneObject>& object, bool on) {
    if (object && object->IsActiveSelf() != on) object->SetActive(on);
}
template <typename Component>
void Show(const Ref<Component>& view, bool on) {
    if (view && view->Object().IsActiveSelf() != on) view->Object().SetActive(on);
}
inline void Write(const Ref<Text>& text, const std::string& plain) {
    if (text) text->SetText(plain);
}
inline void Paint(const Ref<ImageView>& image, const Color& color) {
    if (image) image->SetColor(color);
}
inline void Paint(const Ref<Text>& text, const Color& color) {
    if (text && text->GetColor() != color) text->SetColor(color);
}
inline void PaintOutline(const Ref<Text>& text, const Color& color) {
    Outline* outline = text ? text->Get<Outline>() : nullptr;
    if (outline && outline->GetColor() != color) outline->SetColor(color);
}
inline void SetSprite(const Ref<ImageView>& image, Sprite* sprite) {
    if (image) image->SetSprite(sprite);
}

/// A label on a plate that is as wide as its text.
inline void WriteOnPlate(const Ref<Text>& text, const Ref<RectPlace>& plate, const std::string& plain) {
    constexpr float rims = 25;
    if (!text) return;
    text->SetText(Utf8::Upper(plain));
    if (plate) plate->SetWidth(text->PreferredWidth() + rims);
}

/// What tells players where things are found that they don't have: the key of a text.
inline std::string WhereToFind(CustomizationSpecialCollectionTag collection) {
    switch (collection) {
        case CustomizationSpecialCollectionTag::piggy: return "find_in_piggy";
        case CustomizationSpecialCollectionTag::golden: return "find_in_golden";
        default: return "equipment_locked";
    }
}

/// To the boxes of the shop.
void LookInBoxes();
/// For a tap on something that the player doesn't have: a balloon over it says how to get it.
void TellHowToGet(const SceneObject& thing, CustomizationSpecialCollectionTag collection);

}  // namespace Views
