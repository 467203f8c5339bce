#pragma once

#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/objects/SceneObject.h"

enum class UIStates { Default = -1, Connecting = 0, Main = 1, Tiers = 2, Social = 3, Options = 4, Equips = 5, Shop = 6, Gameplay = 10 };
VALUE_NAMES(UIStates, Default, Connecting, Main, Tiers, Social, Options, Equips, Shop, Gameplay)

/// Where the camera of the 3D menu scene stands in one state, and how it gets there. Without a place the camera is off.
struct UITransitionStateData {
    UIStates state = UIStates::Default;
    float delayTimeBefore = 0, duration = 0, waitTimeAfter = 0;  // seconds
    Ref<SceneObject> StateCameraTransform;
};

/// Moves the camera behind the menus from place to place.
class UITransitionManager final : public Component {
public:
    static inline Ref<UITransitionManager> Instance;

    Ref<SceneObject> UI3DCameraTranform;             // "UI3DCamera" in a layout
    std::vector<UITransitionStateData> transitions;  // the first one is where it begins

    void SetState(UIStates state, bool directToState = false);
    UIStates GetState() const;
    /// Null when there is none.
    const UITransitionStateData* GetTransitionStateData(UIStates state) const;
    bool IsMoving() const { return isInTransition; }

    void OnWake() override;
    void OnFrame() override;

private:
    const UITransitionStateData* Current() const;

    size_t current = 0;
    bool isInTransition = false;
    float time = 0;  // since the transition began, with its delay
    Vector3 startPosition;
    Quaternion startRotation;
};
