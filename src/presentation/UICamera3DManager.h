#pragma once

#include "core/scene/FSM.h"
#include "core/scene/Manager.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/data/Enumeration.h"
#include "engine/math/Vector.h"
#include "engine/picture/Camera.h"

/// Films the scenes behind the menu and the rewards: one camera move for each state, and a short shake of the hand on request.
class UICamera3DManager final : public Manager<UICamera3DManager> {
public:
    enum class UICamera3DState { Main, BoxAppear, BoxOpen, BoxBurst };
    enum class CamShakeType { soft, hard };

    Ref<ClipPlayer> camAnim;   // plays "main", "boxAppear", "boxOpen" and "boxBurst" on the object of the camera
    Ref<SceneObject> CamRoot;  // what shakes

    /// Also ends a shake.
    void OnMain();
    void OnBoxAppear() { fsm.SetState(UICamera3DState::BoxAppear); }
    void OnBoxOpen() { fsm.SetState(UICamera3DState::BoxOpen); }
    void OnBoxBurst() { fsm.SetState(UICamera3DState::BoxBurst); }

    /// In place of one that runs.
    void StartCamShake(CamShakeType type);

    void OnWake() override;
    void OnStart() override { fsm.SetState(UICamera3DState::Main); }
    void OnFrame() override;

private:
    struct Shake;

    void EnterMain();
    void LeaveMain();
    void AdvanceShake();

    KDT::Core::FSMObject<UICamera3DManager, UICamera3DState> fsm;
    Ref<Camera> UI3Dcamera;
    float widenedBy = 0;  // degrees of the field of view

    const Shake* shake = nullptr;  // the one that runs
    double camShakeStartTime = 0;
    Vector3 camSourceNoise, camTargetNoise;  // of the camera's place, and of what it looks at
};

/// Lets a clip shake the reward camera.
class ShakeDispatcher final : public Component {
public:
    bool isEnabled = true;
    void ShakeCamera();
};
