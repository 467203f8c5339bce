#include "engine/canvas/TextField.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <regex>

#include "engine/canvas/ImageView.h"
#include "engine/data/Log.h"
#include "engine/data/Utf8.h"
#include "engine/device/Input.h"
#include "engine/device/Window.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"

REGISTER(TextField, Pressable) {
    FIELDS(text, placeholder, limit, multiline, secret, allowed, hint, changed, ended);
}

namespace {
Ref<TextField>& WithFocus() {
    static Ref<TextField> field;
    return field;
}
}  // namespace

void TextField::OnWake() {
    pressedScale = 1;
    if (placeholder && !hint.empty()) placeholder->SetKey(hint);
    Show();
}

void TextField::SetText(const std::string& value) {
    content = limit > 0 ? std::string(Utf8::FirstUnits(value, static_cast<size_t>(limit))) : value;
    caret = static_cast<int>(Utf8::Characters(content).size());
    Show();
}

// Focus

void TextField::TakeFocus() {
    if (focused || !CanBeUsed()) return;
    if (WithFocus()) WithFocus()->LoseFocus();
    WithFocus() = this;
    focused = true;
    caret = static_cast<int>(Utf8::Characters(content).size());
    blinkStart = RealTime::Now();
    std::array<Vector3, 4> corners = Place().LocalCorners();
    Vector2 low = Place().ToScreen(corners[0]), high = Place().ToScreen(corners[2]);
    Input::StartTextEntry({low.x, low.y, high.x - low.x, high.y - low.y});
    Show();
}

void TextField::LoseFocus() {
    if (!focused) return;
    focused = false;
    WithFocus() = nullptr;
    Input::StopTextEntry();
    Show();
    Ref<TextField> self = this;
    NamedCall call = ended;
    std::string now = content;
    call.Invoke(now);
    if (self) Ended.Raise(now);
}

bool TextField::EndEditing() {
    if (!WithFocus()) return false;
    WithFocus()->LoseFocus();
    return true;
}

void TextField::PressedElsewhere(SceneObject* object) {
    TextField* field = WithFocus().Get();
    if (field && (!object || !object->IsChildOf(field->Object()))) field->LoseFocus();
}

void TextField::OnPointerClick(PointerEvent& event) {
    if (!CanBeUsed()) return;
    TakeFocus();
    if (text && !secret)
        caret = std::min(text->CharacterAt(text->Place().FromScreen(event.position)), static_cast<int>(Utf8::Characters(content).size()));
    blinkStart = RealTime::Now();
    ShowCaret();
}
void TextField::OnDisable() {
    LoseFocus();
    Pressable::OnDisable();
}

// Typing

void TextField::OnFrame() {
    if (!focused) return;
    std::vector<KeyStroke> strokes = Input::KeyStrokes();
    for (const KeyStroke& stroke : strokes) {
        if (!focused) break;
        if (stroke.text.empty())
            Press(stroke);
        else
            Type(stroke.text);
    }
    ShowCaret();
}

bool TextField::IsAllowed(char32_t character) const {
    if (character == '\n') return multiline;
    if (character < 0x20 || character == 0x7F) return false;
    if (allowed.empty()) return true;
    std::string one;
    Utf8::Append(one, character);
    try {
        return std::regex_match(one, std::regex(allowed));
    } catch (const std::regex_error&) {
        Log::Warning("\"{}\" of the field \"{}\" is no regular expression", allowed, ObjectName());
        return true;
    }
}

void TextField::Type(const std::string& typed) {
    std::u32string fitting;
    for (char32_t character : Utf8::Characters(typed))
        if (IsAllowed(character)) fitting += character;
    if (!fitting.empty()) Replace(caret, caret, fitting);
}

void TextField::Press(const KeyStroke& stroke) {
    int length = static_cast<int>(Utf8::Characters(content).size());
    switch (stroke.key) {
        case Key::Backspace:
            if (caret > 0) Replace(caret - 1, caret, {});
            break;
        case Key::Delete:
            if (caret < length) Replace(caret, caret + 1, {});
            break;
        case Key::Left: caret = std::max(caret - 1, 0); break;
        case Key::Right: caret = std::min(caret + 1, length); break;
        case Key::Home: caret = 0; break;
        case Key::End: caret = length; break;
        case Key::Enter:
            if (multiline)
                Type("\n");
            else
                LoseFocus();
            break;
        case Key::V:
            if (const Window* window = Window::Current(); window && stroke.control) Type(window->Clipboard());
            break;
        default: return;
    }
    blinkStart = RealTime::Now();
}

void TextField::Replace(int from, int to, const std::u32string& with) {
    std::u32string characters = Utf8::Characters(content);
    size_t first = static_cast<size_t>(from), count = static_cast<size_t>(to - from), added = with.size();
    std::u32string changedText = characters;
    changedText.replace(first, count, with);
    while (limit > 0 && added > 0 &&
           Utf8::UnitLength(Utf8::From(changedText)) > static_cast<size_t>(limit)) {  // what doesn't fit isn't typed
        added--;
        changedText = characters;
        changedText.replace(first, count, with.substr(0, added));
    }
    if (changedText == characters) return;
    content = Utf8::From(changedText);
    caret = from + static_cast<int>(added);
    blinkStart = RealTime::Now();
    Show();

    Ref<TextField> self = this;
    NamedCall call = changed;
    std::string now = content;
    call.Invoke(now);
    if (self) Changed.Raise(now);
}

// Showing

void TextField::Show() {
    if (text) {
        std::string shown = content;
        if (secret) {
            shown.clear();
            for (size_t i = 0; i < Utf8::Characters(content).size(); i++) shown += "•";
        }
        text->SetText(shown);
    }
    if (placeholder) placeholder->Object().SetActive(content.empty() && !focused);
    ShowCaret();
}

void TextField::ShowCaret() {
    if (!text) return;
    if (!caretBar) {
        if (!focused) return;
        SceneObject& bar = SceneObject::Create("caret", &text->Object());
        bar.Add<ImageView>().SetTouchable(false);
        RectPlace::Of(bar).SetSize({3, text->FontSize() * 1.1f});
        caretBar = &bar;
    }
    bool visible = focused && std::fmod(RealTime::Now() - blinkStart, 1.0) < 0.55;
    caretBar->SetActive(visible);
    if (!visible) return;
    caretBar->Get<ImageView>()->SetColor(text->GetColor());
    Vector2 foot = text->CaretAt(caret), middle = text->Place().Area().Center();
    RectPlace::Of(*caretBar).SetAnchoredPosition(Vector2{foot.x, foot.y + text->FontSize() * 0.32f} - middle);
}
