#include "engine/canvas/Button.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Effects.h"
#include "engine/canvas/ImageView.h"
#include "engine/objects/TypeInfo.h"

// Pressable

REGISTER(Pressable) {
    Field("interactable", &Pressable::SetInteractable);
    FIELDS(pressedScale, greysOut);
}

namespace {

/// Those that are on their way to another size.
std::vector<Ref<Pressable>>& Moving() {
    static std::vector<Ref<Pressable>> moving;
    return moving;
}

constexpr float secondsToPress = 0.05f;

}  // namespace

void Pressable::SetInteractable(bool on) {
    if (interactable == on) return;
    interactable = on;
    if (!on) pressed = false;
    ShowState();
}
bool Pressable::CanBeUsed() const {
    return interactable && IsActiveAndEnabled() && CanvasGroup::LetsUse(Object());
}

void Pressable::OnPointerDown(PointerEvent&) {
    pressed = inside = true;
    ShowState();
}
void Pressable::OnPointerUp(PointerEvent&) {
    LetGo();
}
void Pressable::OnPointerEnter(PointerEvent&) {
    inside = true;
    ShowState();
}
void Pressable::OnPointerExit(PointerEvent&) {
    inside = false;
    ShowState();
}
void Pressable::OnEnable() {
    ShowState();
}
void Pressable::OnDisable() {
    pressed = inside = false;
    depth = 0;
    isAnimating = false;
}

void Pressable::LetGo() {
    pressed = false;
    ShowState();
}

void Pressable::ShowState() {
    if (depth == DepthGoal() || *isAnimating) return;
    isAnimating = true;
    Moving().push_back(this);
}

float Pressable::MoveDepth(float goal, float seconds) {
    return Scalar::MoveTowards(depth, goal, seconds / secondsToPress);
}

void Pressable::AnimateAll(float seconds) {
    for (const Ref<Pressable>& moving : Moving()) {
        if (!moving || !*moving->isAnimating) continue;
        moving->depth = moving->MoveDepth(moving->DepthGoal(), seconds);
        if (moving->depth == moving->DepthGoal()) moving->isAnimating = false;
    }
    std::erase_if(Moving(), [](const Ref<Pressable>& moving) { return !moving || !*moving->isAnimating; });
}

// Button

REGISTER(Button, Pressable) {
    FIELDS(tap);
    METHODS(Click);
}

void Button::Click() {
    if (!CanBeUsed()) return;
    Ref<Button> self = this;
    NamedCall call = tap;
    call.Invoke();
    if (self) Clicked.Raise();
}
void Button::OnPointerClick(PointerEvent&) {
    Click();
}

// ButtonLook

REGISTER(ButtonLook) {
    Field("look", &ButtonLook::SetLook);
    Field("icon", &ButtonLook::SetIcon);
    FIELDS(family);
}

void ButtonLook::SetLook(const std::string& look) {
    if (ImageView* image = Get<ImageView>()) image->SetSpriteNamed(family + "_" + look);
    SceneObject* label = Object().FindDeep("label");
    Outline* outline = label ? label->Get<Outline>() : nullptr;
    std::optional<Color> deep = Color::Parse(look + "-deep");
    if (outline && deep) outline->SetColor(*deep);
}

void ButtonLook::SetIcon(const std::string& sprite) {
    SceneObject* icon = Object().FindDeep("icon");
    if (!icon) return;
    icon->SetActive(!sprite.empty());
    if (ImageView* image = icon->Get<ImageView>()) image->SetSpriteNamed(sprite);
}
