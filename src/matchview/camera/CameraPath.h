#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// A place on the way to the cup; it faces the way that the camera shall look there.
class CameraPathNode final : public Component {
public:
    Ref<CameraPathNode> Next;  // none at the cup
};

/// Where the camera keeps its heading.
class CameraDeadZone final : public Component {
public:
    float Radius = 1;
    bool IsInArea(const Vector3& place) const { return Vector3::Distance(place, Object().Position()) <= Radius; }
};

/// Tells the camera where to look while the ball travels down a hole.
class CameraPath final : public Component {
public:
    Ref<CameraPathNode> Goal;
    Ref<SceneObject> PointToLookAtWhenInHole;
    std::vector<Ref<CameraPathNode>> Waypoints;
    std::vector<Ref<CameraDeadZone>> DeadZones;

    bool ThePlayerIsInDeadZone(const Vector3& ball) const;
    Vector3 GetPointToLookAtWhenInHole() const;
    /// Zero where the path doesn't say.
    Vector3 GetCameraForwardFromPathTriangulation(const Vector3& place) const;

    void OnStart() override;
};
