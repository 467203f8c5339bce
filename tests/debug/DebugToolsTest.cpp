#include <gmock/gmock.h>

#include <algorithm>

#include "TestWorld.h"
#include "debug/DebugConsole.h"
#include "debug/capture/ObjExporter.h"
#include "debug/capture/ScreenshotsMaker.h"
#include "debug/offers/SimulationSystem.h"
#include "engine/picture/Image.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/storage/TemporaryPlayerFolder.h"

using namespace Corvalen::PromoSystem;
using testing::ElementsAre;
using testing::HasSubstr;

TEST(DebugConsole, KeepsItsLastLines) {
    TestWorld world;
    auto& console = SceneObject::Create("console").Add<DebugConsole>();
    for (int i = 1; i <= 600; i++) console.LogOnConsole(std::to_string(i), ConsoleLogImportance::Warn);
    EXPECT_EQ(std::ranges::count(console.Lines(), '\n'), 500);
    EXPECT_TRUE(console.Lines().starts_with("<color=yellow>100</color>\n"));
    EXPECT_TRUE(console.Lines().ends_with("\n<color=yellow>600</color>"));
}

TEST(ScreenshotsMaker, FindsOutWhatShinesThrough) {
    const Image onBlack(1, 3), onWhite(1, 3);
    Image dark = onBlack, light = onWhite;
    dark.pixels = {{0, 0, 0, 255}, {200, 100, 50, 255}, {100, 50, 0, 255}};
    light.pixels = {{255, 255, 255, 255}, {200, 100, 50, 255}, {227, 177, 127, 255}};
    const Image picture = ScreenshotsMaker::WithoutBackground(dark, light);
    EXPECT_EQ(picture.pixels[0], (Color32{0, 0, 0, 0})) << "background";
    EXPECT_EQ(picture.pixels[1], (Color32{200, 100, 50, 255})) << "solid";
    EXPECT_EQ(picture.pixels[2], (Color32{199, 99, 0, 128})) << "glass";
}

TEST(ObjExporter, WritesWhatModellingProgramsRead) {
    TestWorld world;
    auto& shown = SceneObject::Create("box").Add<MeshRenderer>();
    shown.SetMesh(Mesh::Load("quad"));
    const std::string text = ObjExporter::MeshToString(shown);
    EXPECT_TRUE(text.starts_with("g box\nv "));
    EXPECT_THAT(text, HasSubstr("\nusemtl "));
    EXPECT_EQ(text.find("f 0/"), std::string::npos) << "they count from 1";
}

namespace {

struct Nothing final : DataAccessDelegate, DeliveryDelegate {
    PropertyValue Execute(int, const std::vector<Json>&) override { return {}; }
    void RequestVisualAssets(OfferConfig&) override {}
    void UnloadAll() override {}
};

std::shared_ptr<TriggerOnEventConfig> After(std::vector<std::string> names, std::vector<std::string> then = {}) {
    auto trigger = std::make_shared<TriggerOnEventConfig>();
    trigger->TriggerName = "after " + names.front();
    trigger->activationEventConfig.EventsNames = std::move(names);
    trigger->OnActivateEvents = std::move(then);
    return trigger;
}

}  // namespace

TEST(SimulationSystem, LinksOffersThatSetOffEachOther) {
    const TemporaryPlayerFolder folder;
    TestWorld world;
    OfferConfig first, second;
    first.name = "first", second.name = "second";
    first.startTriggerConfig = After({"login"}, {"welcomed", "greeted"});
    first.killTriggerConfig = After({"bought"}, {"login"});
    second.startTriggerConfig = After({"greeted", "welcomed"});
    PromoManager engine({std::make_unique<ActionDelegate>(), std::make_unique<Nothing>(), std::make_unique<Nothing>(), "somebody"});
    engine.LoadCampaign({&first, &second});
    engine.PublishQueuedEvents();
    SimulationSystem system;
    system.Initialize(engine);
    system.Initialize(engine);

    ASSERT_EQ(system.nodes.size(), 2u);
    EXPECT_THAT(system.KnownEvents, ElementsAre("welcomed", "greeted", "login", "bought"));
    ASSERT_EQ(system.linkedTriggers.size(), 2u);
    EXPECT_EQ(system.linkedTriggers[0]->EndNode, system.linkedTriggers[0]->StartNode) << "it begins anew when it was bought";
    EXPECT_THAT(system.linkedTriggers[1]->MatchedEvents, ElementsAre("welcomed", "greeted"));

    engine.SetCurrentTimestamp(PromoTime::Now());
    engine.Publish("greeted");
    EXPECT_EQ(system.nodes[1]->StyleOf(engine), "blue-deep");
    engine.Publish("welcomed");
    EXPECT_EQ(system.nodes[1]->StyleOf(engine), "green-deep");
    EXPECT_EQ(system.nodes[0]->TextOf(*first.startTriggerConfig, engine), "after login (evtCount: 0 | activations: 0 )");
}
