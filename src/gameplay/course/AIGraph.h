#pragma once

#include <string>
#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/math/Vector.h"
#include "engine/objects/Asset.h"
#include "engine/objects/Component.h"

/// A point on the way to the cup.
struct POI {
    enum NodeType { Road, Goal };

    int Id = 0;
    Vector3 Position;  // at height 0 once the hole is there
    NodeType Type = Road;
    std::vector<int> Neighbours;   // ids, which are places in the list
    std::vector<float> Distances;  // to each of them, as the ground rises and falls
    float DistanceFromGoal = 0;    // along the way; infinite when none leads there
};

VALUE_NAMES(POI::NodeType, Road, Goal)

/// The ways of a hole as its builder wrote them.
class AIGraphData final : public Asset {
public:
    std::vector<POI> newPois;
};

/// The ways of a hole. They have two dozen points at most: every question is answered at once.
class AIGraph final : public Component {
public:
    Ref<::AIGraphData> AIGraphData;

    void OnWake() override;
    bool IsInitialized() const { return !nodes.empty(); }
    const std::vector<POI>& Nodes() const { return nodes; }
    const POI* Goal() const;
    /// Null while there are none.
    const POI* GetNearestNode(const Vector3& position) const;
    /// From one to the other, both included; empty when no way leads there.
    std::vector<const POI*> Dijkstra(const POI& from, const POI& to) const;
    /// What a ball has before it: GolfPlayer's ComputeDistanceOnCurrentGraph. Infinite when no way leads there.
    float DistanceFromGoal(const Vector3& ball) const;

private:
    std::vector<POI> nodes;  // all at height 0
};
