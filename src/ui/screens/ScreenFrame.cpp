#include "ui/screens/ScreenFrame.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Effects.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "engine/objects/SceneObject.h"

REGISTER(ScreenFrame) {
    FIELDS(show, hide, close, closesOutside);
    Field("title", &ScreenFrame::SetTitle);
    Field("tone", &ScreenFrame::SetTone);
}

void ScreenFrame::SetTitle(const std::string& key) {
    if (SceneObject* header = Object().FindDeep("Header")) header->SetActive(true);
    SceneObject* title = Object().FindDeep("tfTitle");
    if (title && title->Get<Text>()) title->Get<Text>()->SetKey(key);
}

void ScreenFrame::SetTone(const std::string& tone) {
    SceneObject* ribbon = Object().FindDeep("Ribbon");
    if (ribbon && ribbon->Get<ImageView>()) ribbon->Get<ImageView>()->SetSpriteNamed("ribbon_" + tone);
    SceneObject* title = Object().FindDeep("tfTitle");
    Outline* outline = title ? title->Get<Outline>() : nullptr;
    std::optional<Color> deep = Color::Parse(tone + "-deep");
    if (outline && deep) outline->SetColor(*deep);
}

void ScreenFrame::OnWake() {
    if (close.method.empty()) return;
    SceneObject* button = Object().FindDeep("btClose");
    if (!button || !button->Get<Button>()) return;
    button->Get<Button>()->tap = close;
    button->SetActive(true);
    SceneObject* dim = closesOutside ? Object().Find("Dim") : nullptr;
    if (!dim) return;
    Button& outside = dim->Add<Button>();
    outside.tap = close;
    outside.pressedScale = 1;
}
