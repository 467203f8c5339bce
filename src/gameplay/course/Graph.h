#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/math/Vector.h"

/// A point on the way to the cup.
struct POI {
    enum NodeType { Road, Goal };

    int Id = 0;
    Vector3 Position;  // at height 0 once the hole is there
    NodeType Type = Road;
    std::vector<int> Neighbours;   // ids, which are places in the list
    std::vector<float> Distances;  // to each of them, as the ground rises and falls
    float DistanceFromGoal = 0;    // along the way; infinite when none leads there

    /// For GenericSerializer.
    template <typename Visit>
    void Fields(Visit visit) {
        int type = Type;
        visit("Id", Id), visit("x", Position.x), visit("y", Position.y), visit("z", Position.z), visit("Type", type);
        visit("Neighbours", Neighbours), visit("Distances", Distances);
        Type = static_cast<NodeType>(type);
    }
};

VALUE_NAMES(POI::NodeType, Road, Goal)

/// Points, and the links between them. An id is the point's place in the list; one that isn't there is the caller's error.
class Graph {
public:
    const std::vector<POI>& Nodes() const { return nodes; }
    /// Null when no point is one.
    const POI* Goal() const;

    /// At the end of the list, with no links yet.
    void Add(const Vector3& position, POI::NodeType type);
    /// With the links to it. Those behind it move up.
    void Remove(int id);
    /// One way; the first link between two points stays.
    void Link(int from, int to, float distance);
    void Unlink(int from, int to);
    /// Puts all points at height 0; the links keep their lengths.
    void Flatten();
    /// Finds out how far each point is from the goal.
    void Measure();

    /// From one to the other, both included; empty when no way leads there.
    std::vector<const POI*> Dijkstra(int from, int to) const;

    std::string ToBinary() const;
    /// None for anything that ToBinary wouldn't write.
    static std::optional<Graph> FromBinary(std::string_view bytes);

    template <typename Visit>
    void Fields(Visit visit) {
        visit("Nodes", nodes);
    }

private:
    bool Has(int id) const { return id >= 0 && id < static_cast<int>(nodes.size()); }
    bool IsSound() const;

    std::vector<POI> nodes;
};
