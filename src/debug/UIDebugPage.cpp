#include "debug/UIDebugPage.h"

#include <algorithm>
#include <ranges>

#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/TextField.h"
#include "engine/data/Text.h"
#include "engine/device/Input.h"
#include "engine/objects/Layout.h"
#include "ui/screens/UIManager.h"

REGISTER(UIDebugPage, UIPopup) {
    Field("heading", &UIDebugPage::SetHeading);
    FIELDS(tfHeading, content);
}

void UIDebugPage::SetHeading(const std::string& text) {
    if (SceneObject* label = Object().FindDeep("tfHeading")) label->Get<Text>()->SetText(text);
}

void UIDebugPage::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    WriteAgain();
}

void UIDebugPage::InvokeHideEnd() {
    CloseList();
    UIPopup::InvokeHideEnd();
}

void UIDebugPage::OnBackButton() {
    if (openList) return CloseList();
    UIPopup::OnBackButton();
}

void UIDebugPage::OnFrame() {
    CloseListAfterTapElsewhere();
    const bool isTouched = ::Input::PointerIsDown();  // a finger that leaves a field may be on its way to a button
    if (!isWritten && !isTouched) {
        isWritten = true;
        CloseList();
        while (content->ChildCount() > 0) content->Child(0)->DestroyNow();
        watched.clear();
        Write();
    }
    auto& looks = Object().GetOrAdd<CanvasGroup>();
    looks.ignoresParents = true;  // the rest of the interface may be hidden
    looks.blocksTouches = IsUppermost();
    looks.SetAlpha(looks.blocksTouches ? 1 : 0);
    for (const auto& [text, what] : watched)
        if (text) text->SetText(what());
}

bool UIDebugPage::IsUppermost() const {
    for (const Ref<UIObject>& popup : UIManager::Instance->Popups().GetAllActiveObjects() | std::views::reverse)
        if (popup.As<UIDebugPage>()) return popup == this;
    return false;
}

// Lines

SceneObject& UIDebugPage::Piece(const std::string& layout) {
    return *Layout::Create(layout, content.Get());
}
SceneObject& UIDebugPage::Row() {
    return Piece("debugRow");
}

Text& UIDebugPage::Say(SceneObject& row, const std::string& text) {
    Text& label = *Layout::Create("debugText", &row)->Get<Text>();
    label.SetText(text);
    return label;
}

void UIDebugPage::Watch(Text& text, std::function<std::string()> what) {
    text.SetText(what());
    watched.emplace_back(&text, std::move(what));
}

void UIDebugPage::Heading(const std::string& text) {
    Piece("debugHeading").Get<Text>()->SetText(text);
}
void UIDebugPage::Line(const std::string& text, const std::string& colour) {
    Text& label = *Piece("debugText").Get<Text>();
    label.SetText(text);
    label.SetColor(*Color::Parse(colour));
}
void UIDebugPage::Line(std::function<std::string()> text) {
    Watch(*Piece("debugText").Get<Text>(), std::move(text));
}
SceneObject& UIDebugPage::Line(std::function<std::string()> text, const std::vector<Deed>& deeds) {
    SceneObject& row = Row();
    Watch(Say(row, ""), std::move(text));
    for (const Deed& deed : deeds) AddButton(row, deed, "blue");
    return row;
}

void UIDebugPage::AddButton(SceneObject& row, const Deed& deed, const std::string& look) {
    SceneObject& button = *Layout::Create("smallButton", &row);
    button.name = deed.label.objectName;
    button.FindDeep("label")->Get<Text>()->SetText(deed.label.text);
    button.Get<ButtonLook>()->SetLook(look);
    button.Get<Button>()->Clicked.Do(this, [this, action = deed.action] {
        action();
        WriteAgain();
    });
}

void UIDebugPage::Buttons(const std::vector<Deed>& deeds) {
    SceneObject& row = Row();
    row.Get<RowGroup>()->SetStretches(true);
    for (const Deed& deed : deeds) AddButton(row, deed, "blue");
}

// What can be set

void UIDebugPage::Switch(const Label& label, bool value, std::function<void(bool)> changed) {
    SceneObject& row = Row();
    Say(row, label.text);
    AddButton(row, {{value ? "yes" : "no", label.objectName}, [value, changed = std::move(changed)] { changed(!value); }},
              value ? "green" : "grey");
}
void UIDebugPage::Switch(const Label& label, bool& value) {
    Switch(label, value, [&value](bool next) { value = next; });
}

void UIDebugPage::Choice(const Label& label, Names names, const std::string& current, Entered chosen) {
    SceneObject& row = Row();
    Say(row, label.text);
    SceneObject& object = *Layout::Create("dropDown", &row);
    object.name = label.objectName;
    constexpr size_t usualLength = 18;
    if (std::ranges::any_of(names, [](const std::string& one) { return one.size() > usualLength; })) RectPlace::Of(object).SetWidth(430);
    UIDropDown& list = *object.Get<UIDropDown>();
    for (const std::string& one : names) list.AddItem(one, one);
    list.SetValue(list.GetItemIdxByText(current));
    if (list.GetValue() < 0) list.tfLabel->SetText(current);
    list.Opened.Do(this, [this, &list](bool isOpen) { OnListOpened(list, isOpen); });
    list.Chosen.Do(this, [this, &list, names = std::move(names), chosen = std::move(chosen)](int index) {
        list.Close();
        chosen(names[static_cast<size_t>(index)]);
        WriteAgain();
    });
}

/// While it is open, a list lies over the whole page: among the lines it would be covered, or cut off.
void UIDebugPage::OnListOpened(UIDropDown& list, bool isOpen) {
    constexpr float edge = 16;
    RectPlace& items = RectPlace::Of(*list.content);
    if (!isOpen) {
        list.content->SetParent(&list.Object());
        items.SetAnchoredPosition({});
        openList = nullptr;
        return;
    }
    CloseList();
    openList = &list;
    list.content->SetParent(&Object());
    const float height = list.bg->Height(), room = MyRectTransform().Height() - 2 * edge;
    const float scale = std::min(room / height, 1.0f);
    list.content->SetLocalScale({scale, scale, 1});
    items.SetAnchoredPosition({items.AnchoredPosition().x, std::max(items.AnchoredPosition().y, height * scale + edge)});
}

void UIDebugPage::CloseListAfterTapElsewhere() {
    if (!openList || !::Input::PointerWentDown()) return;
    const SceneObject* touched = Pointer::ObjectAt(::Input::PointerPosition());
    if (!touched || !(touched->IsChildOf(*openList->content) || touched->IsChildOf(openList->Object()))) CloseList();
}

void UIDebugPage::Input(const Label& label, const std::string& value, Entered entered) {
    SceneObject& row = Row();
    Say(row, label.text);
    SceneObject& line = *Layout::Create("field", &row);
    line.name = label.objectName;
    line.GetOrAdd<LayoutElement>().SetPreferredWidth(380);
    line.Get<TextField>()->SetText(value);
    line.Get<TextField>()->Ended.Do(this, [this, value, entered = std::move(entered)](const std::string& text) {
        if (text == value) return;
        entered(text);
        WriteAgain();
    });
}

void UIDebugPage::Inputs(const std::vector<Typed>& fields) {
    SceneObject& row = Row();
    row.Get<RowGroup>()->SetStretches(true);
    RectPlace::Of(row).SetHeight(88);
    for (const Typed& one : fields) {
        SceneObject& column = *Layout::Create("debugField", &row);
        column.Find("name")->Get<Text>()->SetText(one.label.text);
        TextField& field = *column.GetInChildren<TextField>();
        field.Object().name = one.label.objectName;
        field.SetText(one.text);
        field.Changed.Do(this, [&text = one.text](const std::string& typed) { text = typed; });
        if (one.ended) field.Ended.Do(this, [ended = one.ended](const std::string&) { ended(); });
    }
}

void UIDebugPage::Slide(const Label& label, float& value, float least, float most) {
    SceneObject& row = Row();
    Watch(Say(row, ""), [text = label.text, &value] { return Format("{}: {:.1f}", text, value); });
    Slider& slider = *Layout::Create("slider", &row)->Get<Slider>();
    slider.Object().name = label.objectName;
    slider.SetLeast(least);
    slider.SetMost(most);
    slider.ShowValue(value);
    slider.Changed.Do(this, [&value](float now) { value = now; });
}
