// The game's own campaigns, played through the first hour of a new player.

#include <gmock/gmock.h>

#include <filesystem>

#include "TestWorld.h"
#include "engine/canvas/RectPlace.h"
#include "engine/storage/Files.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "promotions/offers/DefaultDisplays.h"
#include "promotions/offers/PromoManager.h"
#include "promotions/offers/SingleDisplayComponent.h"

using namespace Corvalen::PromoSystem;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Player {
    int level = 1;
    bool knowsTheGame = false;
} player;
std::vector<std::string> bought, asked;  // asked: layouts that are on their way

class Shop final : public ActionDelegate {
    ActionResult Purchase(const std::string& product) override {
        bought.push_back(product);
        return ActionResult::Delayed;
    }
};
class Properties final : public DataAccessDelegate {
    PropertyValue Execute(int methodId, const std::vector<Json>&) override {
        if (methodId == 10) return player.level;
        if (methodId == 70) return player.knowsTheGame;
        return {};
    }
};
class Content final : public DeliveryDelegate {
    void RequestVisualAssets(OfferConfig& offer) override { asked.push_back(offer.name); }
    SceneObject* LoadLayoutForOffer(const PromotionDisplayConfig&) override {
        SceneObject& layout = SceneObject::Create("layout");
        layout.Add<RectPlace>();
        return &layout;
    }
    void UnloadAll() override {}
};

class FirstHour : public testing::Test {
protected:
    FirstHour() {
        player = {};
        bought.clear(), asked.clear();
        const std::string packs =
            std::filesystem::canonical(ASSETS "/screens").parent_path() / "packs/promotions";  // as designers wrote them
        for (const char* campaign : {"welcome", "boxes", "coins", "spring", "lobby", "weekend"}) {
            const std::string file = packs + "/camp_" + campaign + "/offers.xml";
            Assets::LoadText(Files::Read(file).value(), file);
        }
        popup = &AddPlace(DisplayType::StartPagePopup);
        reward = &AddPlace(DisplayType::OutOfCoins);
        Login("me");
    }
    ~FirstHour() override {
        engine.reset();
        Assets::UnloadAll();
    }

    static SingleDisplayComponent& AddPlace(DisplayType type) {
        SceneObject& object = SceneObject::Create(Name(type));
        object.SetActive(false);
        object.Add<DefaultSingleDisplayManager>().displayPlaceholderTransform = &object;
        auto& place = object.Add<SingleDisplayComponent>();
        place.displayType = type;
        return place;
    }
    /// The server may answer before the campaigns are there.
    void Login(const std::string& user, bool isPaidMeanwhile = false) {
        engine.reset();
        engine = std::make_unique<PromoManager>(
            PromoManager::Delegates{std::make_unique<Shop>(), std::make_unique<Properties>(), std::make_unique<Content>(), user});
        if (isPaidMeanwhile) engine->NotifyActionSuccess("Purchase", bought.back(), true);
        engine->Publish("SESSION_STARTED");
        engine->LoadCampaign(Assets::All<OfferConfig>());
        engine->PublishQueuedEvents();
        Pass(1);
    }
    static std::string ShownIn(SingleDisplayComponent& place) { return place.TryToShow() ? place.CurrentOffer()->Name() : ""; }
    /// Layouts take no time here.
    void Pass(int minutes) {
        for (int second = 0; second < 60 * minutes; second++) {
            world.clocks.Advance(1);
            engine->SetCurrentTimestamp(PromoTime::Now());
            for (const std::string& offer : std::exchange(asked, {})) engine->SetIsReady(offer);
        }
    }
    std::vector<std::string> Active() const {
        std::vector<std::string> names;
        for (const Ref<Offer>& offer : engine->ActiveOffers()) names.push_back(offer->Name());
        return names;
    }
    void Buy(const char* offer, const char* action, bool isPaid = true) {
        engine->ExecuteAction(*engine->GetOffer(offer), action);
        engine->NotifyActionSuccess("Purchase", bought.back(), isPaid);
    }

    TestWorld world;
    TemporaryPlayerFolder folder;
    std::unique_ptr<PromoManager> engine;
    SingleDisplayComponent *popup = nullptr, *reward = nullptr;
};

}  // namespace

TEST_F(FirstHour, BringsEachOfferInItsTime) {
    EXPECT_THAT(Active(), ElementsAre("offer_box", "lobby_friends"));
    Pass(8);
    player.knowsTheGame = true;
    engine->Publish("promo_welcome_START_EVENT");  // the rule after the first match
    popup->Object().SetActive(true);
    Pass(1);
    EXPECT_EQ(ShownIn(*popup), "promo_welcome");
    popup->CloseDisplay();
    Pass(5);
    EXPECT_EQ(ShownIn(*popup), "");

    player.level = 2;
    Pass(7);
    EXPECT_THAT(Active(), ElementsAre("promo_welcome", "pom_spring", "lobby_friends")) << "the box is away for a day";
    Pass(10);
    EXPECT_EQ(ShownIn(*popup), "promo_welcome") << "once more";

    Buy("promo_welcome", "buy", false);
    EXPECT_EQ(engine->GetOffer("promo_welcome")->State(), OfferState::Active);
    Buy("promo_welcome", "buy");
    EXPECT_EQ(ShownIn(*popup), "");
    engine->Publish("promo_welcome_START_EVENT");
    Login("me");
    EXPECT_EQ(engine->GetOffer("promo_welcome")->State(), OfferState::Killed) << "bought is bought, also after a restart";
    Login("you");
    engine->Publish("promo_welcome_START_EVENT");
    Pass(1);
    EXPECT_EQ(ShownIn(*popup), "promo_welcome") << "another player on this device";
}

TEST_F(FirstHour, APurchaseCountsWheneverItsAnswerComes) {
    const auto begin = [&](const char* user) {
        Login(user);
        player.knowsTheGame = true;
        engine->Publish("promo_welcome_START_EVENT");
        Pass(1);
        engine->ExecuteAction(*engine->GetOffer("promo_welcome"), "buy");
    };
    const auto state = [&] { return engine->GetOffer("promo_welcome")->State(); };
    begin("one");
    Pass(30);
    EXPECT_EQ(state(), OfferState::WaitWakeUpTrigger);
    engine->NotifyActionSuccess("Purchase", "promo_welcome", true);
    EXPECT_EQ(state(), OfferState::Killed) << "its time was over";
    begin("two");
    Login("two", true);
    EXPECT_EQ(state(), OfferState::Killed) << "the link was lost";
}

TEST_F(FirstHour, CoinsAreOfferedEachTimeTheyAreMissing) {
    reward->Object().SetActive(true);
    for (int time = 0; time < 3; time++) {
        engine->Publish("OutOfCoins_START_EVENT");
        EXPECT_THAT(Active(), testing::Contains("OutOfCoins"));
        Pass(0);
        for (const std::string& offer : std::exchange(asked, {})) engine->SetIsReady(offer);
        EXPECT_EQ(ShownIn(*reward), "OutOfCoins");
        reward->CloseDisplay();
        EXPECT_THAT(Active(), testing::Not(testing::Contains("OutOfCoins")));
    }
}

TEST_F(FirstHour, TheWeekendBeginsOnSaturday) {
    const auto isThere = [&] { return engine->GetOffer("promo_weekend")->IsOfferActive(); };
    constexpr int day = 24 * 60;
    const auto pass = [&](int minutes) {  // in steps of an hour
        for (; minutes > 0; minutes -= 60) world.clocks.Advance(3600), engine->SetCurrentTimestamp(PromoTime::Now());
    };
    engine->Publish("promo_weekend_START_EVENT");  // the rule after three lost matches, on a Sunday
    pass(5 * day);
    EXPECT_FALSE(isThere());
    Login("me");
    pass(day);
    EXPECT_TRUE(isThere());
    pass(2 * day);
    EXPECT_FALSE(isThere());
    pass(7 * day);
    EXPECT_FALSE(isThere()) << "not without another three losses";
}

TEST_F(FirstHour, AnOfferGoesOnWhereItWas) {
    const auto isThere = [&] { return engine->GetOffer("offer_box")->IsOfferActive(); };
    Pass(10);
    Login("me");
    Pass(7);
    EXPECT_TRUE(isThere());
    Pass(2);
    EXPECT_FALSE(isThere()) << "20 minutes in all";
    for (int time = 0; time < 2; time++) {
        Pass(23 * 60);
        EXPECT_FALSE(isThere()) << "who doesn't take it waits for a day";
        Pass(60);
        EXPECT_TRUE(isThere());
        Pass(15);
        EXPECT_TRUE(isThere()) << "for as long as the first time";
        Buy("offer_box", "buy");
        EXPECT_FALSE(isThere()) << "bought";
    }
}
