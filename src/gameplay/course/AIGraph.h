#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/objects/Asset.h"
#include "engine/objects/Component.h"
#include "gameplay/course/Graph.h"

/// The ways of a hole as its builder wrote them.
class AIGraphData final : public Asset {
public:
    std::vector<POI> newPois;
};

/// The ways of a hole. They have two dozen points at most: who needs an answer now may well ask for it at once.
class AIGraph final : public Component {
public:
    using Way = std::vector<const POI*>;  // from one point to another, both included; empty when none leads there

    Ref<::AIGraphData> AIGraphData;

    void OnWake() override;
    /// It has a goal, and all points know how far it is.
    bool IsInitialized() const { return Goal() != nullptr; }
    const std::vector<POI>& Nodes() const { return graph->Nodes(); }
    const POI* Goal() const { return graph->Goal(); }
    /// Null while there are none.
    const POI* GetNearestNode(const Vector3& position) const;

    Way Dijkstra(const POI& from, const POI& to) const { return graph->Dijkstra(from.Id, to.Id); }
    /// On another thread. The answer comes in one of the next frames, and its points are there as long as the call lasts.
    void Dijkstra(const POI& from, const POI& to, std::function<void(const Way&)> callBack) const;

    /// Where the way of a ball begins: the nearest point but the goal. Null when there is none.
    const POI* StartOf(const Vector3& ball) const;
    /// What a ball has before it on its way to the goal. Infinite when there is none.
    static float DistanceAlong(const Way& way, const Vector3& ball);
    float DistanceFromGoal(const Vector3& ball) const;

    // For those who draw ways on a hole. Ids are places in the list; searches that run go on with the ways as they were.
    void Initialize();
    void Add(const Vector3& position, POI::NodeType type);
    void Remove(int id);
    void LinkOneWay(int from, int to);
    void LinkTwoWay(int a, int b);
    void Unlink(int a, int b);

private:
    void Change(const std::function<void(Graph&)>& change);

    std::shared_ptr<const Graph> graph = std::make_shared<Graph>();
};
