// The layouts of offers come from outside: with mistakes in them the game goes on.
#include <gtest/gtest.h>

#include <filesystem>

#include "customization/Wardrobe.h"
#include "engine/data/Log.h"
#include "promotions/Mistake.h"
#include "promotions/offers/DefaultDisplays.h"
#include "promotions/offers/PromoManager.h"
#include "promotions/offers/SingleDisplayComponent.h"

using namespace Corvalen::PromoSystem;

namespace {

struct Properties final : DataAccessDelegate {
    PropertyValue Execute(int, const std::vector<Json>&) override { return 1; }
};
struct Content final : DeliveryDelegate {
    explicit Content(const Ref<SceneObject>& layout) : layout(layout) {}
    void RequestVisualAssets(OfferConfig& offer) override { PromoManager::Instance()->SetIsReady(offer.name); }
    SceneObject* LoadLayoutForOffer(const PromotionDisplayConfig&) override { return layout.Get(); }
    void LoadGameAsset(const std::string&, std::function<void()> answered) override { answered(); }
    void UnloadAll() override {}
    const Ref<SceneObject>& layout;
};

class OfferLayouts : public testing::Test {
protected:
    OfferLayouts() {
        Faults::Handle({});  // told in the log
        spot.Add<RectPlace>();
        Assets::LoadText(
            R"(<assets><OfferConfig name="offer" offerType="Triggered"><displayConfigs><display AssetPath="any"/></displayConfigs>
            <actionConfigs><action ActionId="buy" MethodName="Dismiss"/></actionConfigs></OfferConfig></assets>)",
            "offer");
    }

    /// Whether it came up in its place.
    bool Show(const std::string& text) {
        const Ref<SceneObject> layout = Layout::Parse(text, "layout");
        if (!layout) return false;
        PromoManager engine({std::make_unique<ActionDelegate>(), std::make_unique<Properties>(), std::make_unique<Content>(layout),
                             std::to_string(++players)});
        engine.LoadCampaign(Assets::All<OfferConfig>());
        engine.SetCurrentTimestamp(PromoTime::Now());
        SceneObject& place = SceneObject::Create("place");
        place.SetActive(false);
        place.Add<DefaultSingleDisplayManager>().displayPlaceholderTransform = &spot;
        auto& component = place.Add<SingleDisplayComponent>();
        place.SetActive(true);
        world.RunFor(0.1);
        const bool isShown = component.IsShowingDisplay();
        for (ActionComponent* button : spot.GetAllInChildren<ActionComponent>(true)) button->Call("ExecuteAction");
        world.RunFrame();
        place.DestroyNow();
        layout->DestroyNow();
        return isShown;
    }

    Wardrobe world;
    SceneObject& spot = SceneObject::Create("spot");
    int players = 0;  // each sees it for the first time
};

}  // namespace

TEST_F(OfferLayouts, TellWhatTheirPartsMiss) {
    for (const char* part : {"PromoTimer", "ProductTextComponent", "LocalizedTextComponent", "SpriteAssetComponent assetName='icon_gem'"}) {
        LogCapture log;
        EXPECT_TRUE(Show("<place size='100 100'><" + std::string(part) + "/></place>")) << part;
        EXPECT_TRUE(log.Contains("stands beside nothing")) << part;
    }
}

TEST_F(OfferLayouts, MayBeWrong) {
    const std::filesystem::path packs = std::filesystem::canonical(ASSETS "/screens").parent_path() / "packs/promotions";
    int shown = 0;
    constexpr uint64_t count = 80;
    for (uint64_t seed = 0; seed < count; seed++) {
        const char* pack = std::array{"promo_welcome", "offer_box", "out_of_coins", "pom_spring"}[seed % 4];
        const std::string text = Files::Read((packs / pack / "objects" / pack).string() + ".xml").value();
        LogCapture log;
        shown += Show(Mistake(text, seed).OfText()) ? 1 : 0;
        EXPECT_LT(log.Lines().size(), 60u) << seed << log.Lines().back().text;
    }
    EXPECT_GT(shown, 20);
}
