#include "core/visual/RotateAuto.h"

#include "engine/objects/SceneObject.h"
#include "engine/time/Clocks.h"

REGISTER(RotateAuto) {
    FIELDS(type, Pivot, RotateX, RotateY, RotateZ, speed, ABAngles);
}

REGISTER(RotateTo) {
    FIELDS(Delta, Delay, Duration, Speed, Loop);
}

void RotateAuto::MonoFixedUpdate() {
    if (type == RotationType::Loop) return Turn();
    if (ABAngles.size() < 2) return;
    Turn();
    TurnBackAtTheEnds();
}

void RotateAuto::Turn() {
    SceneObject& object = Object();
    Quaternion before = object.Rotation(), after = before;
    float angle = speed * rotationDir * FrameTime::FixedStep();
    if (RotateX) after = after * Quaternion::AngleAxis(angle, Vector3::right);
    if (RotateY) after = after * Quaternion::AngleAxis(angle, Vector3::up);
    if (RotateZ) after = after * Quaternion::AngleAxis(angle, Vector3::forward);
    object.SetPosition(object.Position() + before * Pivot - after * Pivot);
    object.SetRotation(after.Normalized());
}

void RotateAuto::TurnBackAtTheEnds() {
    Vector3 angles = Object().LocalEulerAngles();
    float angle = RotateX ? angles.x : RotateY ? angles.y : RotateZ ? angles.z : 0;
    const float forth = speed < 0 ? -1 : 1;
    if (angle < 180 && angle > ABAngles[0]) rotationDir = -forth;
    if (angle > 180 && angle < ABAngles[1]) rotationDir = forth;
}

void RotateTo::OnStart() {
    isTurning = true;
    turned = Delay;  // the first turn is shorter by the delay
}

void RotateTo::OnFrame() {
    if (!isTurning && (Loop || firstLoop)) {
        firstLoop = false;
        isTurning = true;
        turned = 0;
        waitTime = Delay;
    }
    if (waitTime > 0) {
        waitTime -= FrameTime::Delta();
        return;
    }
    if (!isTurning) return;
    turned += FrameTime::Delta();
    if (turned >= Duration) isTurning = false;
    currentRot = Quaternion::RotateTowards(currentRot, currentRot * Quaternion::Euler(Delta), FrameTime::Delta() * Speed);
    Object().SetLocalRotation(currentRot);
}
