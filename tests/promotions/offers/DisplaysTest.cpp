// The displays that the engine brings for places without a screen of their own.
#include <gmock/gmock.h>

#include "TestWorld.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/RectPlace.h"
#include "engine/data/Log.h"
#include "engine/objects/Layout.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "promotions/offers/AssetComponent.h"
#include "promotions/offers/AutoRotatingDisplays.h"
#include "promotions/offers/CyclicTable.h"
#include "promotions/offers/DefaultDisplays.h"
#include "promotions/offers/PromoManager.h"
#include "promotions/offers/PromoSetComponent.h"
#include "promotions/offers/SingleDisplayComponent.h"

using namespace Corvalen::PromoSystem;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Player final : DataAccessDelegate {
    PropertyValue Execute(int, const std::vector<Json>&) override { return 3; }
};
/// How the last display came up.
struct Makers final : AnalyticsDelegate {
    static inline std::string generation;
    void PostHalvernEvent(const std::string&, const std::string&, const Json& values) override {
        generation = values["generation_type"].AsText();
    }
};
/// A layout is an object that is called like its file.
struct Content final : DeliveryDelegate {
    void RequestVisualAssets(OfferConfig&) override {}
    void UnloadAll() override {}
    void LoadGameAsset(const std::string&, std::function<void()> answered) override { answered(); }
    SceneObject* LoadLayoutForOffer(const PromotionDisplayConfig& display) override {
        SceneObject& layout = SceneObject::Create(display.AssetPath);
        layout.Add<RectPlace>();
        return &layout;
    }
};

class Displays : public testing::Test {
protected:
    Displays() {
        StartEngine("Triggered");
        spot.Add<RectPlace>();
        place.SetActive(false);
    }
    ~Displays() override {
        place.Destroy();
        engine.reset();
        Assets::UnloadAll();
    }
    void StartEngine(const std::string& offerType, const std::string& player = "me") {
        engine.reset();
        Assets::UnloadAll();
        for (const std::string name : {"a", "b", "c"})
            Assets::LoadText("<assets><OfferConfig name='" + name + "' offerType='" + offerType +
                                 "' isAuto='true'><displayConfigs><display Type='StartPagePopup' AssetPath='" + name +
                                 "'/></displayConfigs><actionConfigs><action ActionId='stop' MethodName='Dismiss' ActionLimit='1' "
                                 "LimitKillsOffer='true'/></actionConfigs></OfferConfig></assets>",
                             name);
        engine = std::make_unique<PromoManager>(PromoManager::Delegates{std::make_unique<ActionDelegate>(), std::make_unique<Player>(),
                                                                        std::make_unique<Content>(), player,
                                                                        std::make_unique<LayoutDelegate>(), std::make_unique<Makers>()});
        engine->LoadCampaign(Assets::All<OfferConfig>());
        engine->PublishQueuedEvents();
        engine->SetCurrentTimestamp(PromoTime::Now());
        for (const char* name : {"a", "b", "c"}) engine->SetIsReady(name);
    }
    template <typename Place, typename Manager>
    Place& Show() {
        place.Add<Manager>().displayPlaceholderTransform = &spot;
        Place& component = place.GetOrAdd<Place>();
        component.promotionComponentName = "spot";
        component.autoCooldownSeconds = 30;
        component.showsAutoDisplays = true;
        place.SetActive(true);
        world.RunFor(0.1);
        return component;
    }
    void PressExit() {
        spot.Children()[0]->GetInChildren<Button>()->Clicked.Raise();
        world.RunFor(0.1);
    }
    std::vector<std::string> Seen() const {
        std::vector<std::string> names;
        for (const SceneObject* display : spot.Children())
            if (display->IsActive()) names.push_back(display->name.substr(0, 1));
        return names;
    }

    TestWorld world;
    TemporaryPlayerFolder folder;
    std::unique_ptr<PromoManager> engine;
    SceneObject &spot = SceneObject::Create("spot"), &place = SceneObject::Create("place");
};

}  // namespace

TEST_F(Displays, TakeTurns) {
    Show<AutoRotatingDisplaysComponent, DefaultAutoRotatingDisplaysManager>();
    std::string seen;
    for (int turn = 0; turn < 4; turn++) {
        ASSERT_EQ(Seen().size(), 1u) << turn;
        seen += Seen().front();
        world.RunFor(30.2);
    }
    EXPECT_EQ(seen, "abca");
    EXPECT_THAT(Seen(), ElementsAre("b"));
    place.SetActive(false);
    world.RunFor(0.1);
    EXPECT_THAT(Seen(), IsEmpty());
    StartEngine("Triggered");
    place.SetActive(true);
    world.RunFor(27);
    EXPECT_THAT(Seen(), IsEmpty()) << "the cooldown isn't over";
    world.RunFor(4);
    EXPECT_THAT(Seen(), ElementsAre("b"));
}

TEST_F(Displays, PageByPage) {
    auto& table = Show<CyclicTable, DefaultCyclicTableManager>();
    auto& manager = *place.Get<DefaultCyclicTableManager>();
    EXPECT_THAT(Seen(), ElementsAre("a"));
    EXPECT_EQ(Makers::generation, "auto");
    manager.OnNextOfferButtonClick();
    EXPECT_EQ(Makers::generation, "cycle");
    world.RunFor(0.1);
    EXPECT_THAT(Seen(), ElementsAre("a", "b")) << "on their way";
    world.RunFor(0.5);
    EXPECT_THAT(Seen(), ElementsAre("b"));
    for (int i = 0; i < 2; i++) manager.OnPreviousOfferButtonClick();
    world.RunFor(0.5);
    EXPECT_THAT(Seen(), ElementsAre("c")) << "round the end";
    engine->ExecuteAction(*engine->GetOffer("c"), "stop");
    world.RunFor(0.5);
    EXPECT_THAT(Seen(), ElementsAre("a"));
    EXPECT_EQ(table.GetNumOffers(), 2);
    place.SetActive(false);
    world.RunFor(0.1);
    EXPECT_THAT(Seen(), IsEmpty());
}

TEST_F(Displays, AllAtOnce) {
    Show<MultipleDisplayComponent, DefaultSingleDisplayManager>();
    EXPECT_THAT(Seen(), ElementsAre("a", "b", "c"));
    place.SetActive(false);
    world.RunFor(0.1);
    EXPECT_THAT(Seen(), IsEmpty());
}

TEST_F(Displays, OneWithAButtonThatClosesIt) {
    SceneObject& exit = SceneObject::Create("exit");
    exit.Add<RectPlace>();
    place.Add<SingleDisplayComponent>().exitButtonTemplate = &exit;
    Show<SingleDisplayComponent, DefaultSingleDisplayManager>();
    EXPECT_THAT(Seen(), ElementsAre("a"));
    PressExit();
    EXPECT_THAT(Seen(), ElementsAre("b")) << "the next one follows at once";
}

TEST_F(Displays, ATableThatCanBeClosed) {
    StartEngine("TimeBased");
    SceneObject& exit = SceneObject::Create("exit");
    exit.Add<RectPlace>();
    auto& table = place.Add<CyclicTable>();
    table.exitButtonTemplate = &exit;
    table.nextDisplayDirection = DisplayDirection::FromTop;
    Show<CyclicTable, DefaultCyclicTableManager>();
    EXPECT_GT(RectPlace::Of(*spot.Children()[0]).AnchoredPosition().y, 0) << "it comes from above";
    world.RunFor(0.5);
    EXPECT_THAT(Seen(), ElementsAre("a"));
    PressExit();
    EXPECT_THAT(Seen(), IsEmpty());
    world.RunFor(28);
    EXPECT_THAT(Seen(), IsEmpty()) << "the cooldown isn't over";
    world.RunFor(3);
    EXPECT_THAT(Seen(), ElementsAre("b"));
    PressExit();
    engine->ShowOfferForDisplayType(DisplayType::StartPagePopup, *engine->GetOffer("a"));
    world.RunFor(0.1);
    EXPECT_THAT(Seen(), ElementsAre("a")) << "somebody wants to see it again";

    place.SetActive(false);
    StartEngine("TimeBased");
    place.SetActive(true);
    world.RunFor(28);
    EXPECT_THAT(Seen(), IsEmpty()) << "the cooldown outlives a restart";
    world.RunFor(3);
    EXPECT_THAT(Seen(), ElementsAre("c"));
}

TEST_F(Displays, OthersWaitForTheCooldown) {
    StartEngine("TimeBased");
    auto& component = Show<SingleDisplayComponent, DefaultSingleDisplayManager>();
    EXPECT_THAT(Seen(), ElementsAre("a"));
    component.CloseDisplay();
    world.RunFor(29);
    EXPECT_THAT(Seen(), IsEmpty());
    world.RunFor(2);
    EXPECT_THAT(Seen(), ElementsAre("b")) << "it wants the same place";

    place.SetActive(false);
    StartEngine("TimeBased");
    place.SetActive(true);
    world.RunFor(1);
    EXPECT_THAT(Seen(), IsEmpty()) << "after a restart, too";
    engine->ShowOfferForDisplayType(DisplayType::StartPagePopup, *engine->GetOffer("a"));
    world.RunFor(0.1);
    EXPECT_THAT(Seen(), ElementsAre("a")) << "somebody wants to see it again";
    StartEngine("TimeBased", "you");
    world.RunFor(0.1);
    EXPECT_THAT(Seen(), ElementsAre("a")) << "another player has seen nothing yet";
}

TEST_F(Displays, OneThatFailsStopsNobody) {
    struct Broken final : PromotionComponent {
        void OnOfferIsReady(Offer&, std::vector<Ref<Offer>>) override { throw std::runtime_error("broken"); }
        void OnOfferDeactivated(Offer&) override { throw std::runtime_error("broken"); }
        void CloseDisplay() override {}
    };
    int faults = 0;
    Faults::Handle([&](const std::string&) { faults++; });
    SceneObject& other = SceneObject::Create("broken");
    other.Add<Broken>();
    auto& component = Show<SingleDisplayComponent, DefaultSingleDisplayManager>();
    StartEngine("Triggered");
    world.RunFor(0.1);
    EXPECT_THAT(Seen(), ElementsAre("a"));
    engine->ExecuteAction(*engine->GetOffer("a"), "stop");
    EXPECT_THAT(engine->ActiveOffers(), testing::SizeIs(2));
    component.CloseDisplay();
    other.DestroyNow();
    EXPECT_GE(faults, 4);
}

TEST_F(Displays, SetsMakeALayoutDifferent) {
    Sprite::From(nullptr, "drawing");
    const Ref<SceneObject> layout = Layout::Parse(R"(<object><object name="ribbon"/>
        <object name="picture"><RectPlace/><ImageView/><SpriteAssetComponent/></object>
        <PromoSetComponent><promoSetDictionary>
          <item SetName="has ribbon" MethodName="SetActive" Target="ribbon"/> <item SetName="picture" MethodName="SetAssetName" Target="picture"/>
        </promoSetDictionary></PromoSetComponent></object>)",
                                                  "layout");
    const SceneObject &one = SceneObject::Clone(*layout), &other = SceneObject::Clone(*layout);
    layout->DestroyNow();
    LogCapture log;
    one.Get<PromoSetComponent>()->ProcessPromoSet(R"({"has ribbon": false, "picture": "drawing", "nothing here": 1})");
    other.Get<PromoSetComponent>()->ProcessPromoSet(R"({"has ribbon": "yes"})");
    EXPECT_FALSE(one.Find("ribbon")->IsActive());
    EXPECT_EQ(one.Find("picture")->Get<ImageView>()->GetSprite()->name, "drawing");
    EXPECT_TRUE(other.Find("ribbon")->IsActive());
    EXPECT_TRUE(log.Contains("can't do SetActive with \"yes\" to ribbon"));
}

TEST_F(Displays, ShowDrawingsByThePlayersValues) {
    Sprite::From(nullptr, "drawing");
    const Ref<SceneObject> layout = Layout::Parse(R"(<object><RectPlace/><ImageView/><SpriteAssetComponent assetName="other"/>
        <DataAccessComponent><DataAccessDictionary><item PropertyName="assetName" jsonSerializedData='{"MethodId": 1, "Value": "none",
            "Entries": [{"UserPropertyInfo": {"IntUserPropertyInfo": {"Min": 3, "Max": 3}}, "Value": "drawing"}]}'/>
        </DataAccessDictionary></DataAccessComponent></object>)",
                                                  "layout");
    const ImageView& image = *SceneObject::Clone(*layout).Get<ImageView>();
    layout->DestroyNow();
    auto& asset = *image.Get<SpriteAssetComponent>();
    ASSERT_TRUE(image.GetSprite());
    EXPECT_EQ(image.GetSprite()->name, "drawing");
    EXPECT_TRUE(asset.IsReady());
    asset.SetAssetName("missing");
    asset.ReloadComponent();
    EXPECT_EQ(image.GetSprite()->name, "drawing") << "stays when there is none of that name";
}
