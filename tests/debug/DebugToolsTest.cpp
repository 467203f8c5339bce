#include <gmock/gmock.h>

#include <algorithm>

#include "TestWorld.h"
#include "debug/DebugConsole.h"
#include "debug/capture/ObjExporter.h"
#include "debug/capture/ScreenRecorder.h"
#include "debug/capture/ScreenshotsMaker.h"
#include "debug/offers/SimulationSystem.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Image.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"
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

/// A red square before a camera, drawn for real.
class Filming : public testing::Test {
protected:
    Filming() {
        Files::SetGameFolder(ASSETS);
        EXPECT_TRUE(Picture::DrawOffscreen(100, 100));
        auto& square = SceneObject::Create("square").Add<MeshRenderer>();
        square.SetSharedMaterial(Material::Create("unlit"));
        square.SharedMaterial()->SetMainColor({1, 0, 0, 1});
        square.SetMesh(Mesh::Load("quad"));
        square.Object().SetPosition({0, 0, 5});
        camera.orthographic = true;
        camera.orthographicSize = 2;
    }
    ~Filming() override { Picture::DrawNothing(); }

    std::vector<std::string> FilesAfter(int frames) {
        for (int i = 0; i < frames; i++) world.RunFrame();
        return Files::List(folder.Path());
    }

    TestWorld world;
    const TemporaryPlayerFolder folder;
    Camera& camera = SceneObject::Create("camera").Add<Camera>();
};

TEST_F(Filming, WithoutABackground) {
    auto& maker = camera.Object().Add<ScreenshotsMaker>();
    maker.folderBaseName = folder.Path();
    maker.framesToCapture = 2;
    EXPECT_THAT(FilesAfter(4), ElementsAre(".0000.png", ".0001.png"));
    const std::optional<Image> picture = Image::FromPng(Files::Read(folder.Path() + "/.0001.png").value_or(""));
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->At(5, 5).a, 0);
    EXPECT_EQ(picture->At(50, 50), (Color32{255, 0, 0, 255}));
}

TEST_F(Filming, GoesOnAfterEarlierPictures) {
    const auto record = [&] {
        auto& recorder = camera.Object().Add<ScreenRecorder>();
        recorder.captureWidth = 40, recorder.captureHeight = 20;
        recorder.folder = folder.Path();
        recorder.clipLength = 1;
        FilesAfter(4);
        recorder.CaptureScreenshot();
        world.RunFrame();
        SceneObject::Remove(recorder);  // which waits for the files
        world.RunFrame();
    };
    record();
    EXPECT_THAT(FilesAfter(0), ElementsAre("Clip_40x20.0000.ppm", "Clip_40x20.0001.ppm", "Clip_40x20.0002.ppm"));
    record();
    EXPECT_EQ(FilesAfter(0).size(), 6u);
    EXPECT_EQ(Files::Read(folder.Path() + "/Clip_40x20.0005.ppm").value_or("").substr(0, 12), "P6\n40 20\n255");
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
