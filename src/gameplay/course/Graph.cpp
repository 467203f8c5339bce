#include "gameplay/course/Graph.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/persistence/GenericSerializer.h"
#include "engine/data/Expect.h"

namespace {

constexpr float unreachable = std::numeric_limits<float>::infinity();

float LengthOf(const std::vector<const POI*>& way) {
    if (way.empty()) return unreachable;
    float length = 0;
    for (size_t i = 1; i < way.size(); ++i) length += Vector3::Distance(way[i - 1]->Position, way[i]->Position);
    return length;
}

}  // namespace

const POI* Graph::Goal() const {
    const auto goal = std::ranges::find(nodes, POI::Goal, &POI::Type);
    return goal == nodes.end() ? nullptr : &*goal;
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// How it is made

void Graph::Add(const Vector3& position, POI::NodeType type) {
    nodes.push_back({.Id = static_cast<int>(nodes.size()), .Position = position, .Type = type});
}

void Graph::Remove(int id) {
    Expect(Has(id), "Node Not Found");
    for (const POI& node : nodes) Unlink(node.Id, id);
    nodes.erase(nodes.begin() + id);
    for (POI& node : nodes) {
        if (node.Id > id) --node.Id;
        for (int& neighbour : node.Neighbours)
            if (neighbour > id) --neighbour;
    }
}

void Graph::Link(int from, int to, float distance) {
    Expect(Has(from) && Has(to), "Node Not Found");
    POI& node = nodes[from];
    if (std::ranges::count(node.Neighbours, to)) return;
    node.Neighbours.push_back(to);
    node.Distances.push_back(distance);
}

void Graph::Unlink(int from, int to) {
    Expect(Has(from) && Has(to), "Node Not Found");
    POI& node = nodes[from];
    const auto link = std::ranges::find(node.Neighbours, to) - node.Neighbours.begin();
    if (link == std::ssize(node.Neighbours)) return;
    node.Neighbours.erase(node.Neighbours.begin() + link);
    node.Distances.erase(node.Distances.begin() + link);
}

void Graph::Flatten() {
    for (POI& node : nodes) node.Position.y = 0;
}

void Graph::Measure() {
    const POI* goal = Goal();
    for (POI& node : nodes) node.DistanceFromGoal = goal ? LengthOf(Dijkstra(node.Id, goal->Id)) : unreachable;
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// The shortest way

std::vector<const POI*> Graph::Dijkstra(int from, int to) const {
    Expect(Has(from) && Has(to), "Node Not Found");
    struct Reached {
        float distance = unreachable;
        int before = -1;
        bool isDone = false;
    };
    std::vector<Reached> reached(nodes.size());
    const auto isNearer = [](const Reached& a, const Reached& b) {
        return (a.isDone ? unreachable : a.distance) < (b.isDone ? unreachable : b.distance);
    };
    reached[from].distance = 0;
    while (!reached[to].isDone) {
        const auto next = std::ranges::min_element(reached, isNearer);
        if (next->isDone || next->distance == unreachable) return {};
        next->isDone = true;
        const int place = static_cast<int>(next - reached.begin());
        const POI& node = nodes[place];
        for (size_t i = 0; i < node.Neighbours.size(); ++i) {
            Reached& neighbour = reached[node.Neighbours[i]];
            const float distance = next->distance + node.Distances[i];
            if (distance < neighbour.distance) {
                neighbour.distance = distance;
                neighbour.before = place;
            }
        }
    }
    std::vector<const POI*> way;
    for (int place = to; place >= 0; place = reached[place].before) way.push_back(&nodes[place]);
    std::ranges::reverse(way);
    return way;
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// As bytes

using Serializer = GenericSerializer::BinarySerializer<Graph>;

std::string Graph::ToBinary() const {
    return Serializer::Serialize(*this);
}

std::optional<Graph> Graph::FromBinary(std::string_view bytes) {
    try {
        std::optional<Graph> graph = Serializer::DeserializeBuffer(bytes);
        if (!graph || !graph->IsSound()) return std::nullopt;
        graph->Measure();
        return graph;
    } catch (const std::runtime_error&) {
        return std::nullopt;  // other bytes
    }
}

bool Graph::IsSound() const {
    const auto isLength = [](float distance) { return distance >= 0 && std::isfinite(distance); };
    int place = 0;
    return std::ranges::all_of(nodes, [&](const POI& node) {
        return node.Id == place++ && (node.Type == POI::Road || node.Type == POI::Goal) && std::isfinite(node.Position.SquaredLength()) &&
               node.Neighbours.size() == node.Distances.size() && std::ranges::all_of(node.Distances, isLength) &&
               std::ranges::all_of(node.Neighbours, [this](int id) { return Has(id); });
    });
}
