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
    /// Everything on it loses its colour while it can't be used.
    bool greysOut = true;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    /// Called whenever pressed, inside or usable changed.
    virtual void ShowState();
    /// As if the finger had left it.
    void LetGo();
    /// How deep it is pressed after these seconds, on its way to `goal`: 0 is free, 1 is held. It may swing beyond both, and ends there.
    virtual float MoveDepth(float goal, float seconds);

private:
    friend class CanvasPainter;
    friend class CanvasSystem;
    static void AnimateAll(float seconds);
    float DepthGoal() const { return IsPressed() && CanBeUsed() ? 1 : 0; }
    float ScaleNow() const { return 1 + (pressedScale - 1) * depth; }

    bool interactable = true, pressed = false, inside = false;
    NotCloned<bool> isAnimating;
    float depth = 0;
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

/// Lets a layout dress a button in one word: look="green". Its sprite and the outline of its label take that colour.
class ButtonLook final : public CanvasElement {
public:
    /// green, blue, yellow, red, purple or grey
    void SetLook(const std::string& look);
    /// A sprite for the descendant "icon"; empty hides it.
    void SetIcon(const std::string& sprite);

    std::string family = "button";  // of its sprites: "button" finds "button_green"
};
