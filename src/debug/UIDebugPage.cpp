#include "debug/UIDebugPage.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/canvas/TextField.h"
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
    openList.reset();
    WriteAgain();
}

void UIDebugPage::OnBackButton() {
    if (!openList) return UIPopup::OnBackButton();
    openList.reset();
    WriteAgain();
}

void UIDebugPage::OnFrame() {
    if (!std::exchange(isWritten, true)) {
        while (content->ChildCount() > 0) content->Child(0)->DestroyNow();
        watched.clear();
        openList ? WriteList() : Write();
    }
    auto& looks = Object().GetOrAdd<CanvasGroup>();
    looks.blocksTouches = UIManager::Instance->Popups().CurrentPopup() == this;
    looks.SetAlpha(looks.blocksTouches ? 1 : 0);
    for (const auto& [text, what] : watched)
        if (text) text->SetText(what());
}

void UIDebugPage::WriteList() {
    Heading(openList->name);
    for (const std::string& name : openList->names) {
        Buttons({{name, [this, name] {
                      const Entered chosen = openList->chosen;
                      openList.reset();
                      chosen(name);
                  }}});
    }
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
    AddButton(row, {name, [this, list = List{name, std::move(names), std::move(chosen)}] { openList = list; }}, current, "yellow");
    row.Child(1)->GetOrAdd<LayoutElement>().SetPreferredWidth(300);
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
