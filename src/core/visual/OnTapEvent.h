#pragma once

#include <string>

#include "engine/data/Enumeration.h"
#include "engine/objects/Component.h"

class Camera;
class TextField;

/// Sends a message when the player taps the collider of its object in the world.
class OnTapEvent final : public Component {
public:
    enum class TapTypes { TapDown = 0, TapUp = 1 };

    float Distance = 100;     // how far the tap reaches
    uint32_t Mask = ~0u;      // layers that it meets on the way
    Ref<SceneObject> Caller;  // who gets the message: the object itself until it is set
    std::string Function;     // "OnTap" until it is set
    bool RaycastUI = false;   // a tap on a canvas doesn't count
    TapTypes TapType = TapTypes::TapDown;

    void SetCamera(Camera* camera);

    void OnStart() override;
    void OnFrame() override;

private:
    Ref<Camera> cam;  // the main camera until it is set
};
VALUE_NAMES(OnTapEvent::TapTypes, TapDown, TapUp)

/// Makes a tap in the world press the button on the same object.
class OnTapEventToButton final : public Component {
public:
    bool IsEnabled = true;
    void OnTap();
};

/// Counts the number in a text field up and down, within limits.
class NumberInputFieldButtonModifier final : public Component {
public:
    Ref<TextField> refInputField;
    int minValue = 0, maxValue = 0;

    void Signal_OnIncrementNumber() { Change(1); }
    void Signal_OnDecrementNumber() { Change(-1); }

private:
    void Change(int step);
};
