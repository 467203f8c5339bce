#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Text.h"

/// A line, or several, that the player types into. Uses the texts "text" and "placeholder" below it.
class TextField : public Pressable, public ClickHandler, public DragHandler {
public:
    Ref<Text> text, placeholder;
    /// Most characters, counted in 16-bit units; 0: no limit.
    int limit = 0;
    bool multiline = false;
    /// Shows dots.
    bool secret = false;
    /// A regular expression that each typed character must match, such as "[0-9]"; empty: any.
    std::string allowed;
    /// A key whose translation stands in the field while it is empty.
    std::string hint;

    NamedCall changed, ended;  // called with the text
    Event<std::string> Changed;
    /// The player is done: Enter, a tap elsewhere, or the field went away.
    Event<std::string> Ended;

    const std::string& GetText() const { return content; }
    void SetText(const std::string& value);

    bool HasFocus() const { return focused; }
    void TakeFocus();
    void LoseFocus();
    /// Ends the editing of the field that has the focus. False when there is none.
    static bool EndEditing();

    void OnPointerClick(PointerEvent& event) override;
    void OnWake() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    friend class CanvasSystem;
    /// A tap outside of the field that has the focus ends its editing.
    static void PressedElsewhere(SceneObject* object);

    void Type(const std::string& typed);
    void Press(const struct KeyStroke& stroke);
    void Replace(int from, int to, const std::u32string& with);
    bool IsAllowed(char32_t character) const;
    void Show();
    void ShowCaret();

    std::string content;
    int caret = 0;  // characters before it
    bool focused = false;
    double blinkStart = 0;
    Ref<SceneObject> caretBar;
};
