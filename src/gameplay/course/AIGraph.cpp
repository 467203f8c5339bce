#include "gameplay/course/AIGraph.h"

#include <algorithm>
#include <limits>

#include "engine/data/Log.h"
#include "engine/objects/SceneObject.h"

namespace {

constexpr float unreachable = std::numeric_limits<float>::infinity();

Vector3 OnTheFlat(const Vector3& place) {
    return {place.x, 0, place.z};
}

float LengthOf(const std::vector<const POI*>& way) {
    if (way.empty()) return unreachable;
    float length = 0;
    for (size_t i = 1; i < way.size(); ++i) length += Vector3::Distance(way[i - 1]->Position, way[i]->Position);
    return length;
}

/// The data name neighbours by id; from here on they are places in the list.
std::vector<POI> Linked(const std::vector<POI>& stored, const std::string& name) {
    std::vector<POI> nodes = stored;
    for (size_t place = 0; place < nodes.size(); ++place) {
        POI& node = nodes[place];
        node.Id = static_cast<int>(place);
        node.Neighbours.clear();
        for (int id : stored[place].Neighbours) {
            const auto found = std::ranges::find(stored, id, &POI::Id);
            const int neighbour = static_cast<int>(found - stored.begin());
            if (found == stored.end()) {
                Log::Error("{} leads to point {}, which isn't there", name, id);
            } else if (!std::ranges::count(node.Neighbours, neighbour)) {
                node.Neighbours.push_back(neighbour);
                node.Distances.push_back(Vector3::Distance(node.Position, found->Position));
            }
        }
    }
    for (POI& node : nodes) node.Position = OnTheFlat(node.Position);
    return nodes;
}

}  // namespace

REGISTER(POI) {
    Field("Id", &POI::Id);
    Field("Position", &POI::Position);
    Field("Type", &POI::Type);
    Field("Neighbours", &POI::Neighbours);
}
REGISTER(AIGraphData) {
    Field("newPois", &AIGraphData::newPois);
}
REGISTER(AIGraph) {
    Field("AIGraphData", &AIGraph::AIGraphData);
}

void AIGraph::OnWake() {
    if (!AIGraphData) return Log::Error("AIGraphData is missing");
    if (!std::ranges::count(AIGraphData->newPois, POI::Goal, &POI::Type)) return Log::Error("Set one node as 'Goal'");
    nodes = Linked(AIGraphData->newPois, AIGraphData->name);
    for (POI& node : nodes) node.DistanceFromGoal = LengthOf(Dijkstra(node, *Goal()));
}

const POI* AIGraph::Goal() const {
    const auto goal = std::ranges::find(nodes, POI::Goal, &POI::Type);
    return goal == nodes.end() ? nullptr : &*goal;
}

const POI* AIGraph::GetNearestNode(const Vector3& position) const {
    const auto nearest =
        std::ranges::min_element(nodes, {}, [&](const POI& node) { return (node.Position - OnTheFlat(position)).SquaredLength(); });
    return nearest == nodes.end() ? nullptr : &*nearest;
}

std::vector<const POI*> AIGraph::Dijkstra(const POI& from, const POI& to) const {
    struct Reached {
        float distance = unreachable;
        int before = -1;
        bool isDone = false;
    };
    std::vector<Reached> reached(nodes.size());
    const auto isNearer = [](const Reached& a, const Reached& b) {
        return (a.isDone ? unreachable : a.distance) < (b.isDone ? unreachable : b.distance);
    };
    reached.at(from.Id).distance = 0;
    while (!reached.at(to.Id).isDone) {
        const auto next = std::ranges::min_element(reached, isNearer);
        if (next->isDone || next->distance == unreachable) return {};
        next->isDone = true;
        const int place = static_cast<int>(next - reached.begin());
        const POI& node = nodes[place];
        for (size_t i = 0; i < node.Neighbours.size(); ++i) {
            Reached& neighbour = reached[node.Neighbours[i]];
            const float distance = next->distance + node.Distances[i];
            if (distance < neighbour.distance) neighbour.distance = distance, neighbour.before = place;
        }
    }
    std::vector<const POI*> way;
    for (int place = to.Id; place >= 0; place = reached[place].before) way.push_back(&nodes[place]);
    std::ranges::reverse(way);
    return way;
}

float AIGraph::DistanceFromGoal(const Vector3& ball) const {
    const POI* nearest = nullptr;
    const auto distance = [&](const POI& node) { return Vector3::Distance(node.Position, OnTheFlat(ball)); };
    for (const POI& node : nodes)
        if (node.Type != POI::Goal && (!nearest || distance(node) < distance(*nearest))) nearest = &node;
    if (!nearest) return unreachable;
    const std::vector<const POI*> way = Dijkstra(*nearest, *Goal());
    if (way.empty()) return unreachable;
    const POI& next = *way[way.size() > 1 ? 1 : 0];  // the nearest one may lie behind the ball
    return distance(next) + next.DistanceFromGoal;
}
