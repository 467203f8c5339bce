// Offers over the home page, on the reward page and in the shop, from the campaigns that the content server has.
#include "config/player/PlayerData.h"
#include "engine/canvas/RectPlace.h"
#include "engine/data/Text.h"
#include "engine/device/Input.h"
#include "engine/device/Notifications.h"
#include "engine/device/ProductStore.h"
#include "engine/device/Screen.h"
#include "engine/objects/Layout.h"
#include "engine/time/Clocks.h"
#include "journeys/Golfer.h"
#include "menu/UIHeader.h"
#include "menu/doors/Promotions.h"
#include "menu/doors/Shop.h"
#include "net/GameStatus.h"
#include "net/login/GolfLoginFlow.h"
#include "presentation/audio/GameAudioManager.h"
#include "promotions/GolfPromoEvents.h"
#include "promotions/GolfPromoManager.h"
#include "promotions/displays/GolfTimerDelegate.h"
#include "promotions/displays/UIPromoBadgeShop.h"
#include "promotions/displays/UIPromoGfx.h"
#include "promotions/displays/UIShopOfferSection.h"
#include "promotions/prize/Mlp.h"
#include "promotions/prize/UIPOMItem.h"
#include "promotions/rules/GolfRuledActions.h"
#include "protocol/Message.h"
#include "protocol/Settings.h"
#include "rewards/prizes/UIMultiplePrizePopup.h"
#include "server/Client.h"
#include "shop/dailydeals/GolfDailyDealsManager.h"
#include "shop/screen/UIShopPurchaseItem.h"
#include "ui/screens/UIManager.h"

namespace {

using Answer = ProductStoreStandIn::Answer;
using Corvalen::PromoSystem::DisplayDirection;
using Corvalen::PromoSystem::OfferConfig;
using Corvalen::PromoSystem::PromoManager;

class OffersJourney : public testing::Test {
protected:
    void StartGame() {
        journey.StartGame();
        ASSERT_TRUE(journey.Until([&] { return IsHome(); }));
        ASSERT_TRUE(journey.Until([] { return GolfPromoManager::Instance()->AreLoaded(); }, 20));
        journey.Pass(1);
    }
    void StartAgain() {
        journey.EndGame();
        StartGame();
    }
    bool IsHome() const { return journey.IsSignedIn() && IsUp("UIMain"); }
    static bool IsUp(const char* screen) { return UIManager::Instance && UIManager::Instance->FindShown(screen); }
    static bool IsReady(const char* offer) {
        const auto* found = PromoManager::Instance() ? PromoManager::Instance()->GetOffer(offer) : nullptr;
        return found && found->IsOfferActive() && found->IsReady();
    }
    /// What a rule of the sheet does.
    static void Begin(const std::string& offer) { GolfPromoEvents::TriggerStartEvent(offer); }
    static CurrenciesData& Balances() { return *PlayerData::Instance()->CurrenciesData; }

    /// From the next session on.
    void OnServer(const std::function<void(Player&)>& change) {
        const std::string id = PlayerData::Instance()->Id();
        journey.Server().Run([&] {
            Client& client = *journey.Server().Find(id);
            change(client.player);
            journey.Server().Save(client);
        });
    }

    void PlayMatch() {
        journey.Tap("btClassic");
        ASSERT_TRUE(journey.Play([] { return IsUp("UITiersPage"); }, 5));
        journey.Pass(1);
        journey.Tap("TierLogo");
        ASSERT_TRUE(journey.Play([] { return GameStatus::Instance()->IsPlayingMatches(); }, 60));
        ASSERT_TRUE(Golfer(journey).PlayUntil([] { return GameStatus::Instance()->CurrentGameState() == GameStateTypes::Reward; }));
        ASSERT_TRUE(journey.Play([&] { return journey.Sees("BtBack"); }, 60));
        journey.Pass(1);
    }
    void BuyIn(const SceneObject& offer, Answer answer) {
        Services::Script<ProductStoreStandIn>().answer = answer;
        journey.Tap(*offer.FindDeep("buy"));
    }
    /// In one of the shop's lists; null for what isn't there.
    SceneObject* OnSale(const std::string& product) {
        for (UIShopPurchaseItem* item : journey.Find("UIShopPopup")->GetAllInChildren<UIShopPurchaseItem>())
            if (item->currentData.ID == product) return &item->Object();
        return nullptr;
    }
    /// What was bought is on the screen.
    void Collect() {
        ASSERT_TRUE(journey.Play([] { return IsUp("UIMultiplePrizePopup"); }, 10));
        journey.Pass(2);
        journey.Tap("collectBtn");
        ASSERT_TRUE(journey.Play([] { return !IsUp("UIMultiplePrizePopup"); }, 5));
        journey.Pass(2);
    }
    void OpenShopAt(const char* section) {
        if (!IsUp("UIShopPage")) journey.Tap("Shop");
        ASSERT_TRUE(journey.Play([] { return IsUp("UIShopPage"); }, 5));
        journey.Pass(1);
        RoomAbove<IShop>()->AnimateToSection(section);
        journey.Pass(1);
    }

    Journey journey;
};

}  // namespace

/// After the first match an offer waits at home. Whoever cancels or has no luck with the store keeps it; it is sold once.
TEST_F(OffersJourney, TheWelcomePackIsSoldOnce) {
    StartGame();
    EXPECT_FALSE(IsReady("promo_welcome"));
    ASSERT_NO_FATAL_FAILURE(PlayMatch());
    journey.Tap("BtBack");
    ASSERT_TRUE(journey.Until([] { return IsUp("UIPromoPopup"); }, 20));
    journey.Pass(1);
    journey.TakePicture("offers/welcome");

    const std::uint64_t gems = Balances().HardCurrency;
    for (Answer answer : {Answer::Cancel, Answer::Fail}) {
        BuyIn(*journey.Find("UIPromoPopup"), answer);
        journey.Pass(3);
        journey.TakePicture("offers/welcome_refused");
        if (answer == Answer::Fail) UIManager::Instance->Hide("UIFeedbackMessage");
        journey.Pass(1);
        ASSERT_TRUE(IsUp("UIPromoPopup"));
        EXPECT_EQ(Balances().HardCurrency, gems);
    }
    BuyIn(*journey.Find("UIPromoPopup"), Answer::Pay);
    ASSERT_TRUE(journey.Play([] { return !IsUp("UIPromoPopup"); }, 10));
    Collect();
    journey.TakePicture("offers/welcome_bought");
    if (IsUp("UIOpenBoxPage")) journey.OpenBoxes();
    EXPECT_EQ(Balances().HardCurrency, gems + 100);
    EXPECT_FLOAT_EQ(Mlp::Value(), 1.99f);
    journey.ExpectWhatTheServerKnows();

    StartAgain();
    Begin("promo_welcome");
    EXPECT_FALSE(journey.Until([] { return IsUp("UIPromoPopup"); }, 3));
    journey.ExpectWhatTheServerKnows();
}

/// Who knows the game and has lost three times finds a pack at the weekend. While it lasts, a pouch in the shop holds more gems.
TEST_F(OffersJourney, AWeekendAfterThreeLosses) {
    StartGame();
    OnServer([](Player& player) { player.state.user_level = 8; });
    StartAgain();
    for (int match = 0; match < 3; match++) GolfRuledActions::Instance()->OnMatchEnded(2);
    journey.Pass(1);
    const int64_t today = WallClock::UnixSeconds() / 86'400, saturday = 2;  // in the first week of 1970
    journey.Leave(86'400.0 * static_cast<double>(7 - (today - saturday) % 7));
    ASSERT_TRUE(journey.Until([] { return IsReady("promo_weekend") && IsUp("UIPromoPopup"); }, 30));
    journey.Pass(1);
    journey.TakePicture("offers/weekend");
    journey.Tap("exitButton");
    ASSERT_TRUE(journey.Play([] { return !IsUp("UIPromoPopup"); }, 5));

    std::uint64_t gems = Balances().HardCurrency;
    ASSERT_NO_FATAL_FAILURE(OpenShopAt("HardCurrency"));
    EXPECT_FALSE(OnSale("gems_2"));
    ASSERT_TRUE(OnSale("gems_2_weekend"));
    journey.TakePicture("offers/weekend_gems");
    Services::Script<ProductStoreStandIn>().answer = Answer::Pay;
    journey.Tap(*OnSale("gems_2_weekend"));
    ASSERT_TRUE(journey.Play([&] { return Balances().HardCurrency == gems + 300; }, 10));
    journey.Pass(3);

    const std::uint64_t coins = Balances().SoftCurrency;
    gems = Balances().HardCurrency;
    ASSERT_NO_FATAL_FAILURE(OpenShopAt("Promo"));
    auto& table = *CustomCyclicTable::Instance();
    while (table.CurrentOffer()->Name() != "promo_weekend") table.ShowNextOffer(), journey.Pass(1);
    BuyIn(journey.Find("UIShopPopup")->GetInChildren<UIShopOfferSection>()->Object(), Answer::Pay);
    Collect();
    if (IsUp("UIOpenBoxPage")) journey.OpenBoxes();
    EXPECT_GE(Balances().SoftCurrency, coins + 15'000);
    EXPECT_GE(Balances().HardCurrency, gems + 200);
    EXPECT_FALSE(IsReady("promo_weekend"));
    ASSERT_NO_FATAL_FAILURE(OpenShopAt("HardCurrency"));
    EXPECT_TRUE(OnSale("gems_2") && !OnSale("gems_2_weekend"));
    journey.ExpectWhatTheServerKnows();
    StartAgain();
    EXPECT_FALSE(journey.Until([] { return IsReady("promo_weekend"); }, 3));
}

/// The player has paid, and the link breaks: what he bought comes with the next session, once.
TEST_F(OffersJourney, ALostLinkCostsNothing) {
    StartGame();
    Begin("promo_welcome");
    ASSERT_TRUE(journey.Until([] { return IsUp("UIPromoPopup"); }, 20));
    journey.Pass(1);
    journey.CutBehind(golf::req::purchase_product_request);
    BuyIn(*journey.Find("UIPromoPopup"), Answer::Pay);
    journey.Pass(2);
    journey.ComeBack();
    journey.Pass(3);
    StartAgain();
    ASSERT_TRUE(journey.Play([] { return Services::Get<ProductStore>().Unfinished().empty(); }, 20));
    EXPECT_EQ(Balances().HardCurrency, 200u);
    journey.ExpectWhatTheServerKnows();
}

/// "Play again" without coins: an offer, then the shop, and the next match once coins are there.
TEST_F(OffersJourney, CoinsForTheNextMatch) {
    StartGame();
    ASSERT_TRUE(journey.Until([] { return PromoManager::Instance()->GetOffer("OutOfCoins") != nullptr; }, 20));
    ASSERT_NO_FATAL_FAILURE(PlayMatch());
    journey.Pass(5);
    OnServer([](Player& player) { player.state.user_coins = 0; });
    Balances().SoftCurrency = 0;
    const auto askAndSee = [&](const char* screen) {
        journey.Tap("BtPlayAgain");
        ASSERT_TRUE(journey.Until([&] { return IsUp(screen); }, 10)) << screen;
        journey.Pass(1);
    };
    ASSERT_NO_FATAL_FAILURE(askAndSee("UIPromoPopup"));
    journey.TakePicture("offers/out_of_coins");
    journey.Tap("exitButton");
    ASSERT_TRUE(journey.Play([] { return !IsUp("UIPromoPopup"); }, 5));
    journey.Pass(1);
    ASSERT_NO_FATAL_FAILURE(askAndSee("UIShopPopup"));
    Input::Press(Key::Back);
    ASSERT_TRUE(journey.Play([] { return !IsUp("UIShopPopup"); }, 5));
    journey.Pass(1);
    UIManager::Instance->Hide("UIRewardPage");
    journey.Pass(1);
    UIManager::Instance->Show("UIRewardPage");  // as after a box: a new visit
    journey.Pass(6);
    ASSERT_NO_FATAL_FAILURE(askAndSee("UIPromoPopup"));
    BuyIn(*journey.Find("UIPromoPopup"), Answer::Pay);
    ASSERT_TRUE(journey.Play([] { return !IsUp("UIPromoPopup"); }, 10));
    Collect();
    EXPECT_GT(Balances().SoftCurrency, 0u);
    journey.ExpectWhatTheServerKnows();
    journey.Tap("BtPlayAgain");
    ASSERT_TRUE(journey.Play([] { return GameStatus::Instance()->IsPlayingMatches(); }, 60));
}

/// A box for fewer gems; the next one comes after a rest.
TEST_F(OffersJourney, ABoxInTheShop) {
    StartGame();
    ASSERT_TRUE(journey.Until([] { return IsReady("offer_box"); }, 20));
    ASSERT_NO_FATAL_FAILURE(OpenShopAt("Promo"));
    journey.TakePicture("offers/shop_box");
    const std::uint64_t gems = Balances().HardCurrency;
    journey.Tap("buy");
    ASSERT_NO_FATAL_FAILURE(journey.OpenBoxes());
    journey.ExpectWhatTheServerKnows();
    EXPECT_LT(Balances().HardCurrency, gems);
    EXPECT_FALSE(IsReady("offer_box"));
    EXPECT_TRUE(Layout::Load("offer_box"));
    journey.Pass(30);
    EXPECT_FALSE(Layout::Load("offer_box")) << "its layout has left memory";
    journey.Leave(24 * 60 * 60 + 5);
    EXPECT_TRUE(journey.Until([] { return IsReady("offer_box"); }, 20));
    EXPECT_TRUE(Layout::Load("offer_box"));
}

/// Offers that come up when the player opens the shop: one for each visit, until he has seen it. He leaves them as he likes.
TEST_F(OffersJourney, TheShopsOwnOffers) {
    StartGame();
    for (const char* name : {"shop_1", "shop_2", "shop_3", "shop_4", "shop_5"}) {
        Assets::LoadText(Format(R"(<assets>
            <OfferConfig name="{0}" offerId="{0}" campaignId="camp_shop" offerType="Triggered">
              <displayConfigs><display Type="ShopPage" AssetPath="objects/promo_welcome.xml"/></displayConfigs>
              <actionConfigs><action ActionId="buy" MethodName="Purchase" Parameter="promo_welcome" OfferName="{0}" ActionDismissesVisual="true"/></actionConfigs>
            </OfferConfig></assets>)",
                                name),
                         name);
        PromoManager::Instance()->LoadCampaign({Assets::Find<OfferConfig>(name)});
        ASSERT_TRUE(journey.Until([&] { return IsReady(name); }, 20));
    }
    const auto visit = [&] {
        journey.Tap("Shop");
        ASSERT_TRUE(journey.Play([] { return IsUp("PromoPanelController"); }, 5));
        journey.Pass(1);
    };
    const std::function<void()> waysOut[] = {[&] { journey.Tap("exitButton"); },
                                             [] {
                                                 Input::Tap({20, 1000});
                                             },
                                             [] { Input::Press(Key::Back); }};
    for (const auto& leave : waysOut) {
        SCOPED_TRACE(&leave - waysOut);
        ASSERT_NO_FATAL_FAILURE(visit());
        leave();
        ASSERT_TRUE(journey.Play([] { return !IsUp("PromoPanelController"); }, 3));
        EXPECT_FALSE(journey.Play([] { return IsUp("PromoPanelController"); }, 4)) << "one is enough";
        EXPECT_TRUE(IsUp("UIShopPage"));
        journey.Tap("Home");
        journey.Pass(1);
    }
    UIManager::Instance->Show("UITiersPage");
    journey.Pass(1);
    UIManager::Instance->Get<UIHeader>()->GoToShopSection("Boxes");
    ASSERT_TRUE(journey.Play([] { return IsUp("PromoPanelController"); }, 5)) << "also when the shop is a popup";
    journey.TakePicture("offers/shop_own_over_tiers");
    for (const char* closing : {"PromoPanelController", "UIShopPopup", "UITiersPage"}) {
        journey.Pass(1);
        Input::Press(Key::Back);
        ASSERT_TRUE(journey.Play([&] { return !IsUp(closing); }, 3)) << closing;
    }
    journey.Pass(1);
    ASSERT_NO_FATAL_FAILURE(visit());
    journey.TakePicture("offers/shop_own");
    BuyIn(*journey.Find("PromoPanelController"), Answer::Pay);
    ASSERT_TRUE(journey.Play([] { return !IsUp("PromoPanelController"); }, 10));
    Collect();
    if (IsUp("UIOpenBoxPage")) journey.OpenBoxes();
    journey.ExpectWhatTheServerKnows();
    ASSERT_NO_FATAL_FAILURE(OpenShopAt("Boxes"));
    EXPECT_FALSE(journey.Play([] { return IsUp("PromoPanelController"); }, 2));
}

/// An offer comes while the player looks for something else in the shop: that stays under his finger, and he buys what he meant.
TEST_F(OffersJourney, TheShopStandsStillWhenAnOfferComes) {
    journey.Files().Answer("offer_box", FileAnswer::Missing);  // else there is a place for offers already
    StartGame();
    OnServer([](Player& player) { player.state.user_bucks = 500; });
    StartAgain();
    ASSERT_NO_FATAL_FAILURE(OpenShopAt("Boxes"));
    const float before = RectPlace::Of(*OnSale("bag_common")).ToScreen({}).y;
    ASSERT_EQ(CustomCyclicTable::Instance()->GetNumOffers(), 0);
    Begin("promo_welcome");
    ASSERT_TRUE(journey.Until([] { return CustomCyclicTable::Instance()->GetNumOffers() == 1; }, 20));
    journey.Pass(1);
    EXPECT_NEAR(RectPlace::Of(*OnSale("bag_common")).ToScreen({}).y, before, 2);
    journey.Tap(*OnSale("bag_common"));
    journey.Pass(1);
    journey.Tap("btBuy");
    ASSERT_NO_FATAL_FAILURE(journey.OpenBoxes());
    EXPECT_EQ(Balances().HardCurrency, 440u);
    journey.ExpectWhatTheServerKnows();

    const auto section = [&] { return journey.Find("UIShopPopup")->GetInChildren<UIShopOfferSection>(); };
    ASSERT_NO_FATAL_FAILURE(OpenShopAt("Promo"));
    ASSERT_TRUE(section());
    BuyIn(section()->Object(), Answer::Pay);
    Collect();
    if (IsUp("UIOpenBoxPage")) journey.OpenBoxes();
    ASSERT_NO_FATAL_FAILURE(OpenShopAt("Boxes"));
    EXPECT_TRUE(journey.Play([&] { return !section(); }, 5)) << "no empty place stays";
    EXPECT_EQ(Balances().HardCurrency, 540u);
    journey.ExpectWhatTheServerKnows();
}

/// The only offer ends while the player looks at it, and another one begins: the shop has a place for that, too.
TEST_F(OffersJourney, OneFollowsAnotherInTheShop) {
    StartGame();
    ASSERT_TRUE(journey.Until([] { return IsReady("offer_box"); }, 20));
    ASSERT_NO_FATAL_FAILURE(OpenShopAt("Promo"));
    const auto shown = [&]() -> std::string {
        const auto* section = journey.Find("UIShopPopup")->GetInChildren<UIShopOfferSection>();
        return section && CustomCyclicTable::Instance()->IsShowingDisplay() ? CustomCyclicTable::Instance()->CurrentOffer()->Name() : "";
    };
    EXPECT_EQ(shown(), "offer_box");
    PromoManager::Instance()->GetOffer("offer_box")->OverrideTimestamps(-1, Corvalen::PromoSystem::PromoTime::Now() + 1, -1);
    EXPECT_TRUE(journey.Play([&] { return shown().empty(); }, 8));
    journey.Pass(4);
    journey.TakePicture("offers/shop_folded");
    Begin("promo_welcome");
    EXPECT_TRUE(journey.Play([&] { return shown() == "promo_welcome"; }, 8));
}

/// An offer that isn't made of the usual card slides in and out like the others, and can be used only while it stands still.
TEST_F(OffersJourney, ABadgeStandsInTheShop) {
    StartGame();
    ASSERT_TRUE(journey.Until([] { return IsReady("offer_box"); }, 20));
    ASSERT_NO_FATAL_FAILURE(OpenShopAt("Promo"));
    UIShopOfferSection& section = *journey.Find("UIShopPopup")->GetInChildren<UIShopOfferSection>();
    SceneObject& badge = *Layout::Parse(R"(<place size="600 560" active="false"><Animator controller="OfferTurns"/>
        <UIPromoBadgeShop btBadge="root" tfTimer="timer"><Prices><item tfPrice="price" tfPrevPrice="old"/></Prices></UIPromoBadgeShop>
        <image name="root" sprite="panel_yellow" size="600 400"><Button tap="Signal_OnButtonClick"/>
          <column><text name="timer" fontSize="40"/> <text name="old" fontSize="40"/> <text name="price" fontSize="60"/></column>
        </image></place>)",
                                        "badge");
    section.SwitchDisplay(badge, DisplayDirection::FromRight);
    UIPromoBadgeShop& offer = *badge.Get<UIPromoBadgeShop>();
    int taps = 0;
    offer.SetupPrices("promo_welcome");
    offer.SetupTimer(90.5);
    offer.SetupButtonAction([&] { taps++; });
    journey.Pass(0.1);
    EXPECT_FALSE(offer.btBadge->IsInteractable()) << "it is on its way";
    journey.Pass(1);
    journey.Tap(offer.btBadge->Object());
    EXPECT_EQ(taps, 1);
    EXPECT_NE(journey.Read("timer"), "");
    section.SwitchDisplay(SceneObject::Clone(*Layout::Load("promoCard")), DisplayDirection::FromRight);
    journey.Pass(1);
    EXPECT_FALSE(journey.Find("badge")) << "the next one has taken its place";
}

/// Pictures, cards and times in layouts fill themselves; what nobody knows stays empty.
TEST_F(OffersJourney, LayoutsFillThemselves) {
    StartGame();
    const Ref<SceneObject> parts = Layout::Parse(R"(<place size="600 560">
        <image name="box" sprite="icon_gift"><SpriteComponent productId="bag_premium"/></image>
        <image name="unknown" sprite="icon_gift"><SpriteComponent productId="NOT SET"/></image>
        <place name="club"><CustomProductComponent productId="500"/></place>
        <place name="coins"><CustomProductComponent productId="8000"/></place></place>)",
                                                 "parts");
    const SceneObject& layout = SceneObject::Clone(*parts);
    parts->DestroyNow();
    journey.Pass(0.1);
    EXPECT_EQ(layout.Find("box")->Get<ImageView>()->GetSprite(), Sprite::Find("sp_BoxPremium"));
    EXPECT_FALSE(layout.Find("unknown")->Get<ImageView>()->IsEnabled());
    EXPECT_EQ(layout.Find("club")->Children().size(), 1u);
    EXPECT_TRUE(layout.Find("coins")->Children().empty());
    layout.Find("club")->SetActive(false);
    journey.Pass(0.1);
    EXPECT_TRUE(layout.Find("club")->Children().empty());

    constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
    struct Case {
        int64_t time;
        int units;
        const char* text;
    };
    for (const auto& [time, units, text] : {Case{9 * day + 5 * hour + 30 * minute, 3, "1w 2d 5h "},
                                            {9 * day, 1, "1w "},
                                            {3 * day + 4 * hour + 5 * minute + 6, 2, "3d 4h "},
                                            {2 * hour + 40, 3, "2h 0m 40s"},
                                            {61, 3, "1m 1s"},
                                            {0, 3, "0s"}})
        EXPECT_EQ(GolfTimerDelegate().GetTimeLeftString(time, units), text);
}

/// While the player is busy at home no offer gets in his way. One that comes takes no tap that was meant for what lies below.
TEST_F(OffersJourney, NoneComesUnderAFinger) {
    StartGame();
    journey.Pass(3);
    Begin("promo_welcome");
    double touchedAt = 0;
    journey.EachFrame = [&] {
        if (RealTime::Now() > touchedAt + 1) Input::Tap(Screen::Size() * 0.5f), touchedAt = RealTime::Now();
    };
    ASSERT_TRUE(journey.Until([] { return IsReady("promo_welcome"); }, 20));
    EXPECT_FALSE(journey.Play([] { return IsUp("UIPromoPopup"); }, 10));
    journey.EachFrame = {};
    ASSERT_TRUE(journey.Play([] { return IsUp("UIPromoPopup"); }, 3));
    Input::Tap({20, 300});  // beside it, which would close it
    journey.Pass(1);
    ASSERT_TRUE(IsUp("UIPromoPopup"));
    Input::Tap({20, 300});
    journey.Pass(1);
    EXPECT_FALSE(IsUp("UIPromoPopup"));
}

/// What the player has just got stays on top: the offer waits below.
TEST_F(OffersJourney, PrizesComeFirst) {
    StartGame();
    constexpr int coins = 8000;
    UIManager::Instance->Show<UIMultiplePrizePopup>()->Setup({BoxItem::Announce(coins, 5)}, {}, false);
    Begin("promo_welcome");
    ASSERT_TRUE(journey.Until([] { return IsUp("UIPromoPopup"); }, 20));
    journey.Pass(1);
    journey.TakePicture("offers/below_prizes");
    journey.Tap("collectBtn");
    ASSERT_TRUE(journey.Play([] { return !IsUp("UIMultiplePrizePopup"); }, 5));
    journey.Pass(1);
    journey.TakePicture("offers/after_prizes");
    EXPECT_TRUE(IsUp("UIPromoPopup"));
    journey.Tap("exitButton");
    EXPECT_TRUE(journey.Play([] { return !IsUp("UIPromoPopup"); }, 3));
}

/// The store isn't there, goes away, or is slow. What can't be bought doesn't come up; else the player hears of it, and pays once at the
/// most.
TEST_F(OffersJourney, AStoreThatTakesItsTime) {
    auto& store = Services::Script<ProductStoreStandIn>;
    StartGame();
    store().reachable = false;
    Begin("promo_welcome");
    ASSERT_TRUE(journey.Until([] { return IsReady("promo_welcome"); }, 20));
    EXPECT_FALSE(journey.Play([] { return IsUp("UIPromoPopup"); }, 5));
    ASSERT_NO_FATAL_FAILURE(OpenShopAt("Promo"));
    journey.TakePicture("offers/shop_no_store");
    EXPECT_FALSE(journey.Find("UIShopPopup")->GetInChildren<UIShopOfferSection>()->GetInChildren<UIPromoGfx>()->btGetNow->IsInteractable());
    store().reachable = true;
    journey.Tap("Home");
    ASSERT_TRUE(journey.Until([] { return IsUp("UIPromoPopup"); }, 20));
    journey.Pass(1);
    const std::uint64_t gems = Balances().HardCurrency;

    store().reachable = false;
    BuyIn(*journey.Find("UIPromoPopup"), Answer::Pay);
    journey.Pass(1);
    journey.TakePicture("offers/welcome_no_store");
    EXPECT_TRUE(IsUp("UIFeedbackMessage"));
    UIManager::Instance->Hide("UIFeedbackMessage");
    journey.Pass(1);
    store().reachable = true;

    store().delay = 15;
    BuyIn(*journey.Find("UIPromoPopup"), Answer::Pay);
    journey.Pass(5);
    journey.TakePicture("offers/welcome_slow_store");
    EXPECT_EQ(Balances().HardCurrency, gems);
    ASSERT_TRUE(journey.Play([] { return !IsUp("UIPromoPopup"); }, 20));
    Collect();
    if (IsUp("UIOpenBoxPage")) journey.OpenBoxes();
    EXPECT_EQ(Balances().HardCurrency, gems + 100);
    journey.ExpectWhatTheServerKnows();
    EXPECT_FALSE(IsReady("promo_welcome"));
}

/// Three packs, and a box for whoever has them all.
TEST_F(OffersJourney, ThePrizeForAllThree) {
    StartGame();
    OnServer([](Player& player) { player.state.user_level = 3; });
    StartAgain();
    ASSERT_TRUE(journey.Until([] { return IsReady("pom_spring"); }, 20));
    journey.TheWorld().SetPaused(true);
    const auto& notices = Services::Script<LocalNotificationsStandIn>().scheduled;
    EXPECT_TRUE(std::ranges::any_of(
        notices, [](const auto& notice) { return notice.messageId == "pom_spring_ends" && notice.group == "special_offers"; }));
    journey.TheWorld().SetPaused(false);
    Services::Script<ProductStoreStandIn>().answer = Answer::Pay;
    for (size_t i = 0; i < 3; i++) {
        SCOPED_TRACE(i);
        ASSERT_NO_FATAL_FAILURE(OpenShopAt("Pom"));
        journey.TakePicture("offers/pom_" + std::to_string(i));
        const auto items = journey.Find("UIShopPopup")->GetAllInChildren<UIPOMItem>();
        ASSERT_GT(items.size(), i);
        const int owned = GolfPromoManager::Instance()->Pom().OwnCards();
        journey.Tap(items[items.size() - 3 + i]->bt->Object());
        ASSERT_TRUE(journey.Play([&] { return GolfPromoManager::Instance()->Pom().OwnCards() > owned; }, 10));
        Collect();
        journey.TakePicture("offers/pom_bought_" + std::to_string(i));
        if (IsUp("UIOpenBoxPage")) journey.OpenBoxes();
        journey.ExpectWhatTheServerKnows();
    }
    ASSERT_NO_FATAL_FAILURE(OpenShopAt("Pom"));
    journey.Pass(3);
    journey.TakePicture("offers/pom_all");
    journey.Tap("redeem");
    bool isHeardFolding = false;
    journey.EachFrame = [&] { isHeardFolding = isHeardFolding || GameAudioManager::Instance->IsPlayingSound("menu_card_vip"); };
    ASSERT_NO_FATAL_FAILURE(journey.OpenBoxes());
    EXPECT_TRUE(GolfPromoManager::Instance()->Pom().HasBeenUnlocked());
    ASSERT_TRUE(journey.Play([] { return IsUp("UIShopPage"); }, 5)) << "back to where it was claimed";
    EXPECT_TRUE(isHeardFolding);
    journey.EachFrame = {};
    journey.ExpectWhatTheServerKnows();
    ASSERT_NO_FATAL_FAILURE(OpenShopAt("Pom"));
    journey.TakePicture("offers/pom_owned");
    EXPECT_FALSE(journey.Sees("redeem"));
    StartAgain();
    EXPECT_TRUE(journey.Until([] { return GolfPromoManager::Instance()->Pom().ExistsActivePromo(); }, 20));
    StartAgain();
    ASSERT_TRUE(journey.Until([] { return IsReady("offer_box"); }, 20));
    EXPECT_FALSE(GolfPromoManager::Instance()->Pom().ExistsActivePromo()) << "it has been seen";
    journey.ExpectWhatTheServerKnows();
}

/// The bank says yes while the player looks at the section already.
TEST_F(OffersJourney, APackForThePrizeCountsWhenItIsPaidLate) {
    StartGame();
    OnServer([](Player& player) { player.state.user_level = 3; });
    StartAgain();
    ASSERT_TRUE(journey.Until([] { return IsReady("pom_spring"); }, 20));
    ASSERT_NO_FATAL_FAILURE(OpenShopAt("Pom"));
    auto& store = Services::Script<ProductStoreStandIn>();
    store.answer = Answer::Wait;
    store.secondsPending = 5;
    const auto items = journey.Find("UIShopPopup")->GetAllInChildren<UIPOMItem>();
    ASSERT_FALSE(items.empty());
    const Ref<UIPOMItem> pack = items.back();
    journey.Tap(pack->bt->Object());
    ASSERT_TRUE(journey.Play([] { return IsUp("UIFeedbackMessage"); }, 5));
    journey.Pass(0.6);
    UIManager::Instance->HandleBackButton();
    Collect();
    journey.Pass(2);
    journey.TakePicture("offers/pom_late");
    EXPECT_EQ(GolfPromoManager::Instance()->Pom().OwnCards(), 1);
    ASSERT_TRUE(pack);
    EXPECT_TRUE(pack->ownedRoot->IsActive());
    EXPECT_FALSE(pack->bt->Object().IsActive()) << "it would be sold twice";
}

/// Who plays after somebody else on the same device begins with offers of his own.
TEST_F(OffersJourney, EachPlayerHasOffersOfHisOwn) {
    const auto tapWhenThere = [&](const char* button) {
        ASSERT_TRUE(journey.Until([&] { return journey.Sees(button); })) << button;
        journey.Pass(1);
        journey.Tap(button);
    };
    StartGame();
    GolfLoginFlow::Instance()->LoginWithFacebook();
    tapWhenThere("continueBtn");
    journey.Pass(2);
    const std::string first = PlayerData::Instance()->Id();
    Begin("promo_welcome");
    ASSERT_TRUE(journey.Until([] { return IsUp("UIPromoPopup"); }, 20));
    journey.Pass(1);
    journey.Tap("exitButton");
    journey.Pass(1);

    GolfLoginFlow::Instance()->LogOut();
    ASSERT_TRUE(journey.Until([&] { return !journey.Sees("UIWaitConnectPopup"); }));
    tapWhenThere("PlayAsGuestButton");
    ASSERT_TRUE(journey.Until([&] { return IsHome() && PlayerData::Instance()->Id() != first; }));
    ASSERT_TRUE(journey.Until([] { return IsReady("offer_box"); }, 20));
    EXPECT_FALSE(IsReady("promo_welcome"));

    GolfLoginFlow::Instance()->LoginWithFacebook();
    tapWhenThere("btYes");
    tapWhenThere("btContinue");
    ASSERT_TRUE(journey.Until([&] { return IsHome() && PlayerData::Instance()->Id() == first; }));
    EXPECT_TRUE(journey.Until([] { return IsReady("promo_welcome"); }, 20)) << "it goes on where it was";
    journey.ExpectWhatTheServerKnows();
}

/// A campaign that can't be had takes nothing else away.
TEST_F(OffersJourney, OthersComeWhenOneCampaignIsBroken) {
    for (FileAnswer answer : {FileAnswer::Missing, FileAnswer::CutOff, FileAnswer::Altered, FileAnswer::Never}) {
        SCOPED_TRACE(static_cast<int>(answer));
        journey.Files().AnswerRight();
        journey.Files().Answer("camp_welcome", answer);
        journey.StartGame();
        ASSERT_TRUE(journey.Until([&] { return IsHome() && IsReady("offer_box"); }));
        EXPECT_EQ(PromoManager::Instance()->GetOffer("promo_welcome"), nullptr);
        EXPECT_TRUE(journey.Play([] { return GolfPromoManager::Instance()->AreLoaded(); }, 60));
        EXPECT_TRUE(journey.Until([] { return !GolfDailyDealsManager::Instance()->GetSpecialOffers().empty(); }, 10));
        journey.EndGame();
    }
    journey.Files().AnswerRight();
    journey.Files().Answer("promo_welcome", FileAnswer::Missing);  // only its looks
    StartGame();
    Begin("promo_welcome");
    EXPECT_FALSE(journey.Until([] { return IsReady("promo_welcome") || IsUp("UIPromoPopup"); }, 4));
    EXPECT_TRUE(IsReady("offer_box"));
    journey.Files().AnswerRight();
    StartAgain();
    EXPECT_TRUE(journey.Until([] { return IsUp("UIPromoPopup"); }, 20)) << "it goes on where it was";
}

/// Another game, behind a button of the home page: one session with it, then three without.
TEST_F(OffersJourney, TheLobbysButtonRests) {
    StartGame();  // counts, too: the first session may show the button
    OnServer([](Player& player) { player.state.user_abtests.push_back({.test_id = "rush", .test_group = "B"}); });
    std::string sessions;
    for (int session = 1; session <= 5; session++) {
        if (session > 1) StartAgain();
        journey.Until([] { return IsReady("offer_box"); }, 20);
        const bool isDue = session == 1 || session == 5;
        const bool isThere = journey.Until([] { return !GolfPromoManager::Instance()->LobbyButtonLayout().empty(); }, isDue ? 20 : 2);
        sessions += isThere ? "x" : "-";
    }
    EXPECT_EQ(sessions, "x---x");
    journey.Pass(1);
    journey.TakePicture("offers/lobby");
}

/// "New deal!", then a number, then nothing: five starts of the game after the player has seen it.
TEST_F(OffersJourney, TheShopsButtonStopsAsking) {
    using enum IPromotions::ShopBadge::State;
    const auto badge = [] { return GolfPromoManager::Instance()->GetShopBadge().state; };
    StartGame();
    EXPECT_EQ(badge(), Inactive);
    Begin("promo_welcome");
    ASSERT_TRUE(journey.Until([] { return IsUp("UIPromoPopup"); }, 20));
    EXPECT_EQ(badge(), FullBadge);
    journey.Pass(1);
    ASSERT_NO_FATAL_FAILURE(OpenShopAt("Promo"));
    EXPECT_EQ(badge(), MiniBadge);
    for (int start = 1; start <= 6; start++) {
        StartAgain();
        EXPECT_EQ(badge(), start <= 5 ? MiniBadge : NoBadge) << start;
    }
}
