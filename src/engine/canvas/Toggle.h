#pragma once

#include "engine/canvas/Button.h"

/// On or off. Shows the object `mark` while on, and `unmarked` while off; either may be missing.
class Toggle : public Pressable, public ClickHandler {
public:
    Ref<SceneObject> mark, unmarked;
    NamedCall changed;  // called with the new state
    Event<bool> Changed;

    bool IsOn() const { return on; }
    /// Tells everybody when it really changes.
    void SetOn(bool value);
    /// Nobody is told.
    void ShowOn(bool value);

    void OnPointerClick(PointerEvent& event) override;
    void OnWake() override;

private:
    friend class ToggleGroup;
    void ShowMarks();
    bool on = false;
};

/// Of the toggles below it, at most one is on; a tap on that one changes nothing unless `allowsNone`.
class ToggleGroup final : public CanvasElement {
public:
    bool allowsNone = false;
    Toggle* Selected() const;

private:
    friend class Toggle;
    bool MayChange(Toggle& toggle, bool on);
};
