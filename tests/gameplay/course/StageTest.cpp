#include <gmock/gmock.h>

#include <array>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "gameplay/course/CourseWorld.h"

using testing::ElementsAre;

namespace {

constexpr int practice = 1000, brook = 1001, windmill = 1002, twinPonds = 1003, forestShootout = 4001;

/// What the stage told, in its order: "hole+" for a current hole, "all-" for a load that was given up.
struct Listener : Tracked {
    explicit Listener(StageManager& stage) {
        stage.CurrentHoleAssigned.Do(this, [this](bool there) { heard.push_back(there ? "hole+" : "hole-"); });
        stage.AllHolesLoaded.Do(this, [this](bool there) { heard.push_back(there ? "all+" : "all-"); });
        stage.OnSceneMirroredModeChanged.Do(this, [this](bool mirrored) { mirrors.push_back(mirrored); });
    }
    std::vector<std::string> heard;
    std::vector<bool> mirrors;
};

}  // namespace

TEST(Stage, PlaysTheHolesOfAMatchInTheirOrder) {
    CourseWorld world;
    const LogCapture withoutRoomsAbove;
    Listener listener(*world.stage);
    world.stage->Load(1, {brook, windmill, twinPonds});
    world.stage->SetMirroredList({false, true, false});
    listener.mirrors.clear();
    world.FinishLoading();
    world.RunFor(1);
    EXPECT_THAT(listener.heard, ElementsAre("hole+", "all+"));
    EXPECT_EQ(world.stage->CurrentHole()->Id(), brook);
    EXPECT_TRUE(world.stage->isHoleVisible(brook));
    EXPECT_FALSE(world.stage->isHoleVisible(windmill));

    world.stage->LoadNextHole();
    world.RunFor(2);
    EXPECT_EQ(world.stage->CurrentHoleId(), windmill);
    EXPECT_EQ(world.stage->holeCounterByholeID(windmill), 1);
    world.stage->LoadHoleById(twinPonds);
    world.RunFor(2);
    EXPECT_EQ(world.stage->CurrentHole(), world.stage->CurrentHoleById(2));
    world.stage->LoadNextHole();  // there is none
    world.RunFor(2);
    EXPECT_EQ(world.stage->CurrentHole(), nullptr);
    EXPECT_THAT(listener.heard, ElementsAre("hole+", "all+", "hole+", "hole+"));
    EXPECT_THAT(listener.mirrors, ElementsAre(false, true, true));

    world.stage->Unload();
    EXPECT_THAT(listener.heard, ElementsAre("hole+", "all+", "hole+", "hole+", "hole-"));
    EXPECT_EQ(World::Current().FindFirst<Hole>(true), nullptr);
    EXPECT_EQ(world.stage->CurrentHolesCount(), 0);
}

TEST(Stage, AnswersOnceForEveryLoadThatIsGivenUp) {
    CourseWorld world;
    const LogCapture withoutRoomsAbove;
    Listener listener(*world.stage);
    world.stage->Load(1, {brook});
    world.RunFrame();
    world.stage->Load(2, {2001});
    EXPECT_THAT(listener.heard, ElementsAre("hole-", "all-"));
    world.FinishLoading();
    EXPECT_THAT(listener.heard, ElementsAre("hole-", "all-", "hole+", "all+"));
    EXPECT_EQ(World::Current().FindAll<Hole>().size(), 1u);

    listener.heard.clear();
    world.stage->Load(1, {brook});
    world.RunFrame();
    world.stage->Unload();
    world.RunFor(1);
    EXPECT_THAT(listener.heard, ElementsAre("hole-", "all-"));
    EXPECT_EQ(World::Current().FindFirst<EnvData>(), nullptr);
}

TEST(Stage, ForgetsTheNextHoleOfAMatchThatIsLeft) {
    CourseWorld world;
    const LogCapture withoutRoomsAbove;
    world.Load(1, {brook, windmill});
    bool isDarkened = false;
    world.stage->OnFadeForLoadingNextHole.Do(world.stage.Get(), [&] { isDarkened = true; });
    world.stage->LoadNextHole();
    world.stage->Unload();
    world.stage->Load(1, {windmill, twinPonds});
    world.FinishLoading();
    world.RunFor(2);
    EXPECT_FALSE(isDarkened);
    EXPECT_EQ(world.stage->CurrentHoleId(), windmill);
}

TEST(Stage, BringsBackTheMenusLight) {
    CourseWorld world;
    Lighting::Current().fogEnd = 77;
    world.Load(1, {brook});
    EXPECT_NE(Lighting::Current().fogEnd, 77);
    world.Load(3, {3001});
    world.stage->Unload();
    EXPECT_EQ(Lighting::Current().fogEnd, 77);
}

TEST(Hole, KnowsCupFlagAndTees) {
    CourseWorld world;
    for (const int id : {practice, windmill, forestShootout}) {
        SCOPED_TRACE(id);
        const Hole& hole = world.Load(1, {id});
        const Vector3 cup = hole.GetHolePos(), flag = hole.GetHoleGfxPosition();
        EXPECT_NEAR(flag.x, cup.x, 1e-3f);
        EXPECT_NEAR(flag.y, cup.y - hole.CurrentLevelOffset(), 0.5f) << "the flag is seen on the ground of the land";
        EXPECT_EQ(hole.GetHoleTrans()->IsActive(), !hole.IsShootout());

        std::array<int, 3> numbers = {hole.GetSpawnPoint(-1)->Number(), hole.GetSpawnPoint(2)->Number(), hole.GetSpawnPoint(99)->Number()};
        EXPECT_THAT(numbers, ElementsAre(1, 3, 6));
        const Vector3 tee = hole.GetSpawnPoint(0)->Object().Position();
        ASSERT_TRUE(hole.graph);
        EXPECT_GT(hole.graph->DistanceFromGoal(tee), Vector3::Distance(tee, cup) - 3);
        EXPECT_LT(hole.graph->DistanceFromGoal(cup + Vector3{0.5f, 0, 0}), 4);
    }
}

TEST(AIGraph, FindsTheShortestWay) {
    TestWorld world;
    // A straight way over a hill, and one around it that is shorter.
    Assets::LoadText(R"(<assets><AIGraphData name="hill"><newPois>
        <poi Id="7" Position="0 0 0" Neighbours="8, 9, 9"/>
        <poi Id="8" Position="3 40 0" Neighbours="7, 10"/>
        <poi Id="9" Position="3 0 4" Neighbours="7, 10"/>
        <poi Id="10" Position="6 0 0" Type="Goal" Neighbours="8, 9"/>
        <poi Id="11" Position="90 0 0"/>
        </newPois></AIGraphData></assets>)",
                     "hill.xml");
    SceneObject& object = SceneObject::Create("Graph");
    object.SetActive(false);
    AIGraph& graph = object.Add<AIGraph>();
    graph.AIGraphData = Assets::Find<AIGraphData>("hill");
    object.SetActive(true);

    std::vector<int> way;
    for (const POI* node : graph.Dijkstra(graph.Nodes()[0], *graph.Goal())) way.push_back(node->Id);
    EXPECT_THAT(way, ElementsAre(0, 2, 3));
    EXPECT_FLOAT_EQ(graph.Nodes()[0].DistanceFromGoal, 10);
    EXPECT_FLOAT_EQ(graph.Goal()->DistanceFromGoal, 0);
    EXPECT_EQ(graph.Nodes()[4].DistanceFromGoal, std::numeric_limits<float>::infinity());
    EXPECT_EQ(graph.GetNearestNode({5.5f, 100, 0}), graph.Goal());
    EXPECT_FLOAT_EQ(graph.DistanceFromGoal({1, 0, 0}), std::hypot(2.0f, 4.0f) + 5);

    // Beside the game: what changes meanwhile doesn't matter to the search.
    std::vector<float> left;
    graph.Dijkstra(graph.Nodes()[0], *graph.Goal(), [&](const AIGraph::Way& way) { left.push_back(AIGraph::DistanceAlong(way, {})); });
    graph.Initialize();
    EXPECT_FALSE(graph.IsInitialized());
    for (int frames = 0; left.empty() && frames < 5000; ++frames) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        EXPECT_TRUE(left.empty()) << "it comes with a frame";
        world.RunFrame();
    }
    EXPECT_THAT(left, ElementsAre(std::hypot(3.0f, 4.0f) + 5));
    Assets::UnloadAll();
}

TEST(AIGraph, CanBeDrawnAnew) {
    TestWorld world;
    const LogCapture withoutData;
    AIGraph& graph = SceneObject::Create("Graph").Add<AIGraph>();
    for (const float x : {0.0f, 10.0f, 14.0f, 20.0f}) graph.Add({x, 3, 0}, x == 20 ? POI::Goal : POI::Road);
    graph.LinkOneWay(0, 3);
    graph.LinkTwoWay(1, 2);
    graph.LinkTwoWay(2, 3);
    EXPECT_FLOAT_EQ(graph.Nodes()[1].DistanceFromGoal, 10);
    EXPECT_EQ(graph.Nodes()[3].Neighbours, std::vector{2}) << "one way";

    graph.Remove(1);  // the others move up
    EXPECT_EQ(graph.Goal()->Id, 2);
    EXPECT_EQ(graph.Nodes()[1].Neighbours, std::vector{2});
    EXPECT_FLOAT_EQ(graph.Nodes()[1].DistanceFromGoal, 6);
    graph.Unlink(2, 1);
    EXPECT_EQ(graph.Nodes()[1].DistanceFromGoal, std::numeric_limits<float>::infinity());
    EXPECT_FLOAT_EQ(graph.Nodes()[0].DistanceFromGoal, 20);
    EXPECT_THROW(graph.Remove(3), ContractError);
}

TEST(Graph, IsReadBackFromBytes) {
    Graph graph;
    graph.Add({1, 2, 3}, POI::Road);
    graph.Add({4, 2, 7}, POI::Goal);
    graph.Add({90, 0, 0}, POI::Road);
    graph.Link(0, 1, 5.5f);
    graph.Measure();
    const std::string bytes = graph.ToBinary();
    const std::optional<Graph> read = Graph::FromBinary(bytes);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->ToBinary(), bytes);
    EXPECT_EQ(read->Nodes()[0].Position, Vector3(1, 2, 3));
    EXPECT_FLOAT_EQ(read->Nodes()[0].DistanceFromGoal, 5);
    EXPECT_EQ(read->Nodes()[2].DistanceFromGoal, std::numeric_limits<float>::infinity());

    for (size_t length = 0; length < bytes.size(); ++length) EXPECT_FALSE(Graph::FromBinary(bytes.substr(0, length))) << length;
    Graph other;
    other.Fields([&](const char*, std::vector<POI>& nodes) { nodes = {POI{.Neighbours = {7}, .Distances = {1}}}; });
    EXPECT_FALSE(Graph::FromBinary(other.ToBinary())) << "a link that leads nowhere";
}
