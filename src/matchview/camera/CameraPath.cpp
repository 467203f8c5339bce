#include "matchview/camera/CameraPath.h"

#include <algorithm>

#include "engine/math/Quaternion.h"
#include "gameplay/course/Hole.h"

REGISTER(CameraPathNode) {
    FIELDS(Next);
}
REGISTER(CameraDeadZone) {
    FIELDS(Radius);
}
REGISTER(CameraPath) {
    FIELDS(Goal, PointToLookAtWhenInHole, Waypoints, DeadZones);
}

void CameraPath::OnStart() {
    const Hole* hole = GetInParents<Hole>(true);
    if (!hole || !Goal) return;
    const Vector3 cup = hole->GetHolePos();
    Goal->Object().SetPosition({cup.x, Goal->Object().Position().y, cup.z});
}

bool CameraPath::ThePlayerIsInDeadZone(const Vector3& ball) const {
    return std::ranges::any_of(DeadZones, [&](const Ref<CameraDeadZone>& zone) { return zone && zone->IsInArea(ball); });
}

Vector3 CameraPath::GetPointToLookAtWhenInHole() const {
    return PointToLookAtWhenInHole ? PointToLookAtWhenInHole->Position() : Vector3{};
}

Vector3 CameraPath::GetCameraForwardFromPathTriangulation(const Vector3& place) const {
    const CameraPathNode* nearest = nullptr;
    auto distance = [&](const CameraPathNode& node) { return Vector3::Distance(node.Object().Position(), place); };
    for (const Ref<CameraPathNode>& node : Waypoints)
        if (node && (!nearest || distance(*node) < distance(*nearest))) nearest = node.Get();
    if (!nearest) return {};
    if (nearest == Goal.Get()) return nearest->Object().Position() - place;
    const CameraPathNode* next = nearest->Next.Get();
    if (!next) return {};
    if (next == Goal.Get()) return next->Object().Position() - place;

    const Vector3 from = nearest->Object().Position();
    const Vector3 way = (next->Object().Position() - from).Flat(), gone = (place - from).Flat();
    if (way.SquaredLength() <= 0) return {};
    const float part = Scalar::Clamp01(Vector3::Dot(gone, way) / way.SquaredLength());
    return Vector3::Slerp(nearest->Object().Forward(), next->Object().Forward(), part);
}
