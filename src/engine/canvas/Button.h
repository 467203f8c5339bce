#pragma once

#include "engine/canvas/CanvasElement.h"
#include "engine/canvas/PointerEvents.h"
#include "engine/objects/CallByName.h"

/// Something that can be pressed, and shows it: base of buttons, toggles and sliders.
class Pressable : public CanvasElement, public PressHandler, public HoverHandler {
public:
    bool IsInteractable() const { return interactable; }
    void SetInteractable(bool on);
    /// Interactable, active, and no group around it says otherwise.
    bool CanBeUsed() const;
    bool IsPressed() const { return pressed && inside; }

    /// How large it gets while it is held.
    float pressedScale = 0.94f;
    /// How its graphics are tinted while it can't be used.
    Color disabledColor{0.72f, 0.75f, 0.8f, 1};

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    /// Called whenever pressed, inside or usable changed.
    virtual void ShowState();

private:
    friend class CanvasPainter;
    bool interactable = true, pressed = false, inside = false;
    float scaleNow = 1;
};

/// A button. Clicks go to the method that the layout names in `tap`, then to Clicked.
class Button : public Pressable, public ClickHandler {
public:
    NamedCall tap;
    Event<> Clicked;

    /// As if the player had clicked; does nothing while it can't be used.
    void Click();

    void OnPointerClick(PointerEvent& event) override;
};

/// What the toolkit's button, and templates like it, let a layout say on one line: look="green" key="menu_ok" icon="icon_coin".
/// Works on the descendants "label" and "icon".
class ButtonLook final : public CanvasElement {
public:
    /// A colour of the palette: green, blue, yellow, red, purple, grey.
    void SetLook(const std::string& look);
    void SetKey(const std::string& key);
    void SetText(const std::string& text);
    void SetIcon(const std::string& sprite);
    void SetFontSize(float units);

    std::string family = "button";  // of its sprites: "button" finds "button_green"
};
