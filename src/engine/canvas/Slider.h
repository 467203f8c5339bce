#pragma once

#include "engine/canvas/Button.h"

/// A value that the player moves along a bar, or, not interactable, a progress bar.
/// `fill` grows with the value from the left; `handle` sits at its end. Both are stretched over their parents by their anchors.
class Slider : public Pressable, public DragHandler {
public:
    Ref<RectPlace> fill, handle;
    NamedCall changed;  // called with the new value
    Event<float> Changed;

    float Value() const { return value; }
    void SetValue(float newValue);
    /// Nobody is told.
    void ShowValue(float newValue);
    float Least() const { return least; }
    float Most() const { return most; }
    void SetLeast(float limit);
    void SetMost(float limit);
    void SetWholeNumbers(bool on);
    /// 0..1 between least and most.
    float NormalizedValue() const;

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnWake() override;

private:
    float Fitting(float wanted) const;
    void Show();
    void Follow(const PointerEvent& event);

    float value = 0, least = 0, most = 1;
    bool wholeNumbers = false, woken = false;
};
