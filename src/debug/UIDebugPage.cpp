#include "debug/UIDebugPage.h"

#include <algorithm>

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
    Field("tfHeading", &UIDebugPage::tfHeading);
    Field("content", &UIDebugPage::content);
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
    looks.blocksTouches = UIManager::Instance->Popups().CurrentPopup() == this;
    looks.SetAlpha(looks.blocksTouches ? 1 : 0);
    for (const auto& [text, what] : watched)
        if (text) text->SetText(what());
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
    for (const Deed& deed : deeds) AddButton(row, deed, deed.label.empty() ? deed.name : deed.label, "blue");
    return row;
}

void UIDebugPage::AddButton(SceneObject& row, const Deed& deed, const std::string& label, const std::string& look) {
    SceneObject& button = *Layout::Create("smallButton", &row);
    button.name = deed.name;
    button.FindDeep("label")->Get<Text>()->SetText(label);
    button.Get<ButtonLook>()->SetLook(look);
    button.Get<Button>()->Clicked.Do(this, [this, action = deed.action] {
        action();
        WriteAgain();
    });
}

void UIDebugPage::Buttons(const std::vector<Deed>& deeds) {
    SceneObject& row = Row();
    row.Get<RowGroup>()->SetStretches(true);
    for (const Deed& deed : deeds) AddButton(row, deed, deed.label.empty() ? deed.name : deed.label, "blue");
}

// What can be set

void UIDebugPage::Switch(const std::string& name, bool value, std::function<void(bool)> changed) {
    SceneObject& row = Row();
    Say(row, name);
    AddButton(row, {name, [value, changed = std::move(changed)] { changed(!value); }}, value ? "yes" : "no", value ? "green" : "grey");
}
void UIDebugPage::Switch(const std::string& name, bool& value) {
    Switch(name, value, [&value](bool next) { value = next; });
}

void UIDebugPage::Choice(const std::string& name, Names names, const std::string& current, Entered chosen) {
    SceneObject& row = Row();
    Say(row, name);
    SceneObject& object = *Layout::Create("dropDown", &row);
    object.name = name;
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

void UIDebugPage::Input(const std::string& name, const std::string& value, Entered entered) {
    SceneObject& row = Row();
    Say(row, name);
    SceneObject& line = *Layout::Create("field", &row);
    line.name = name;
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
        column.Find("name")->Get<Text>()->SetText(one.name);
        TextField& field = *column.GetInChildren<TextField>();
        field.Object().name = one.name;
        field.SetText(one.text);
        field.Changed.Do(this, [&text = one.text](const std::string& typed) { text = typed; });
        if (one.ended) field.Ended.Do(this, [ended = one.ended](const std::string&) { ended(); });
    }
}

void UIDebugPage::Slide(const std::string& name, float& value, float least, float most) {
    SceneObject& row = Row();
    Watch(Say(row, ""), [name, &value] { return Format("{}: {:.1f}", name, value); });
    Slider& slider = *Layout::Create("slider", &row)->Get<Slider>();
    slider.Object().name = name;
    slider.SetLeast(least);
    slider.SetMost(most);
    slider.ShowValue(value);
    slider.Changed.Do(this, [&value](float now) { value = now; });
}
