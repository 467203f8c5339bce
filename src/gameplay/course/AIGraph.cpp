#include "gameplay/course/AIGraph.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <limits>
#include <mutex>
#include <thread>

#include "engine/data/Log.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/World.h"

namespace {

/// The data name neighbours by ids of their own; in the graph they are places in the list.
Graph Linked(const std::vector<POI>& stored, const std::string& name) {
    Graph graph;
    for (const POI& point : stored) graph.Add(point.Position, point.Type);
    for (size_t place = 0; place < stored.size(); ++place) {
        for (int id : stored[place].Neighbours) {
            const auto found = std::ranges::find(stored, id, &POI::Id);
            if (found == stored.end())
                Log::Error("{} leads to point {}, which isn't there", name, id);
            else
                graph.Link(static_cast<int>(place), static_cast<int>(found - stored.begin()),
                           Vector3::Distance(stored[place].Position, found->Position));
        }
    }
    graph.Flatten();
    graph.Measure();
    return graph;
}

/// Does one thing after the other, beside the game.
class Worker {
public:
    void Add(std::function<void()> task) {
        const std::lock_guard guard(lock);
        tasks.push_back(std::move(task));
        added.notify_one();
    }

private:
    void Run(const std::stop_token& stop) {
        std::unique_lock guard(lock);
        while (added.wait(guard, stop, [this] { return !tasks.empty(); })) {
            const std::function<void()> task = std::move(tasks.front());
            tasks.pop_front();
            guard.unlock();
            task();
            guard.lock();
        }
    }

    std::mutex lock;
    std::condition_variable_any added;
    std::deque<std::function<void()>> tasks;
    std::jthread thread{[this](const std::stop_token& stop) { Run(stop); }};  // the last one, for it uses the others
};

}  // namespace

REGISTER(POI) {
    FIELDS(Id, Position, Type, Neighbours);
}
REGISTER(AIGraphData) {
    FIELDS(newPois);
}
REGISTER(AIGraph) {
    FIELDS(AIGraphData);
}

void AIGraph::OnWake() {
    if (!AIGraphData) return Log::Error("AIGraphData is missing");
    if (!std::ranges::count(AIGraphData->newPois, POI::Goal, &POI::Type)) return Log::Error("Set one node as 'Goal'");
    graph = std::make_shared<Graph>(Linked(AIGraphData->newPois, AIGraphData->name));
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// Ways

void AIGraph::Dijkstra(const POI& from, const POI& to, std::function<void(const Way&)> callBack) const {
    static Worker worker;
    // Whatever the answer belongs to lives on the main thread: it is only passed on here, never copied.
    struct Search {
        std::shared_ptr<const Graph> graph;
        int from, to;
        std::function<void(const Way&)> callBack;
        Way way;
    };
    auto search = std::make_shared<Search>(graph, from.Id, to.Id, std::move(callBack));
    worker.Add([search = std::move(search)]() mutable {
        search->way = search->graph->Dijkstra(search->from, search->to);
        MainThread::Post([search = std::move(search)] { search->callBack(search->way); });
    });
}

const POI* AIGraph::GetNearestNode(const Vector3& position) const {
    const auto nearest =
        std::ranges::min_element(Nodes(), {}, [&](const POI& node) { return (node.Position - position.Flat()).SquaredLength(); });
    return nearest == Nodes().end() ? nullptr : &*nearest;
}

const POI* AIGraph::StartOf(const Vector3& ball) const {
    const POI* nearest = nullptr;
    const auto distance = [&](const POI& node) { return (node.Position - ball.Flat()).SquaredLength(); };
    for (const POI& node : Nodes())
        if (node.Type != POI::Goal && (!nearest || distance(node) < distance(*nearest))) nearest = &node;
    return nearest;
}

float AIGraph::DistanceAlong(const Way& way, const Vector3& ball) {
    if (way.empty()) return std::numeric_limits<float>::infinity();
    const POI& next = *way[way.size() > 1 ? 1 : 0];  // the nearest one may lie behind the ball
    return Vector3::Distance(next.Position, ball.Flat()) + next.DistanceFromGoal;
}

float AIGraph::DistanceFromGoal(const Vector3& ball) const {
    const POI* start = StartOf(ball);
    return DistanceAlong(start && Goal() ? Dijkstra(*start, *Goal()) : Way(), ball);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// Changes

void AIGraph::Change(const std::function<void(Graph&)>& change) {
    auto changed = std::make_shared<Graph>(*graph);
    change(*changed);
    changed->Measure();
    graph = std::move(changed);
}

void AIGraph::Initialize() {
    graph = std::make_shared<Graph>();
}
void AIGraph::Add(const Vector3& position, POI::NodeType type) {
    Change([&](Graph& ways) { ways.Add(position.Flat(), type); });
}
void AIGraph::Remove(int id) {
    Change([&](Graph& ways) { ways.Remove(id); });
}
void AIGraph::LinkOneWay(int from, int to) {
    Change([&](Graph& ways) { ways.Link(from, to, Vector3::Distance(Nodes().at(from).Position, Nodes().at(to).Position)); });
}
void AIGraph::LinkTwoWay(int a, int b) {
    LinkOneWay(a, b);
    LinkOneWay(b, a);
}
void AIGraph::Unlink(int a, int b) {
    Change([&](Graph& ways) { ways.Unlink(a, b), ways.Unlink(b, a); });
}
