#include "Feature.h"
#include "config/player/PlayerData.h"
#include "menu/UIBoxesBar.h"
#include "menu/UICurrencyFeedback.h"
#include "menu/UIFooter.h"
#include "menu/UIHeader.h"
#include "menu/UIPopupPriorityManager.h"
#include "menu/UserPicture.h"
#include "menu/doors/Boxes.h"
#include "menu/doors/PrizePopup.h"
#include "menu/doors/Promotions.h"
#include "protocol/Request.h"
#include "ui/RoomsAbove.h"
#include "ui/UiWorld.h"
#include "ui/popups/UIExtraPopup.h"
#include "ui/popups/UIWaitingPopup.h"

/// The home page as the menus know it: by its name.
class UIMain : public UIPage {};
REGISTER(UIMain, UIPage) {}

/// What stands in a slot of the boxes bar.
class TestBox : public Component, public IBoxItem {
public:
    void Setup(int slot, bool) override { Object().name = "box" + std::to_string(slot); }
    void StopAnimation() override {}
    void UpdateTextOnOpening() override { updates++; }
    static inline int updates = 0;
};
REGISTER(TestBox) {}

namespace {

constexpr auto coins = UICurrencyAnimationData::Soft, gems = UICurrencyAnimationData::Hard;

class MenuTest : public testing::Test, public Tracked {
protected:
    MenuTest() {
        world.AddLayout("UIMain", R"(<place type="UIMain" anchor="Fill"/>)");
        player.CurrenciesData->SoftCurrency = 1000;
        player.CurrenciesData->HardCurrency = 5;
        screens.Show<UIMain>();
        screens.Show<UIHeader>();
        screens.Show<UIFooter>();
        world.RunFor(0.5);
    }
    std::string Coins() const { return header.SoftCurrencyText->GetText(); }
    std::string Gems() const { return header.HardCurrencyText->GetText(); }
    std::string Says(const std::string& badge) const {
        const SceneObject* found = footer.Object().FindDeep(badge);
        return found->IsActive() ? found->GetInChildren<Text>()->GetText() : "";
    }

    UiWorld world;
    UIManager& screens = world.Screens();
    PlayerData& player = SceneObject::Create("Player").Add<PlayerData>();
    UIHeader& header = *screens.Get<UIHeader>();
    UIFooter& footer = *screens.Get<UIFooter>();
};

// What a player sees, on the shortest phone and on a long one.
TEST_F(MenuTest, Pictures) {
    SceneObject& behind = world.Show(R"(<homeView/>)");
    footer.SelectButton(UIFooter::FooterButtonIds::Home);
    for (auto [width, height] : {std::pair{640, 960}, std::pair{720, 1560}}) {
        Screen::SetSize(width, height);
        const auto capture = [&, size = std::to_string(height)](const std::string& name) {
            world.Capture("menu/" + name + size);
            Picture::Rest();  // until the next one: drawing takes nearly all the time
        };
        world.RunFor(0.5);
        capture("home");
        header.SetupLayout(UIHeader::Layout::ShowPageName);
        header.SetPageDescriptionText("Rankings");
        footer.SelectButton(UIFooter::FooterButtonIds::Leaderboard);
        footer.ShowFreeRewards();
        player.UserProducts->OnNewItem(height);
        header.PlaySlidingTextFeedback(1250, 30);
        screens.Show<UICurrencyFeedback>()->AddCurrency(1000, 20'000'000, coins, {3.2f, 4, 0});
        screens.Get<UICurrencyFeedback>()->AddCurrency(5, 30, gems, {5, 3, 0}, true);
        world.RunFor(0.45);
        capture("flight");
        world.RunFor(4);
        header.SetupLayout(UIHeader::Layout::AllButtons);
        footer.SelectButton(UIFooter::FooterButtonIds::Home);
        footer.HideFreeRewards();
    }
    behind.Destroy();
}

// The header

TEST_F(MenuTest, TheHeaderShowsTheBalances) {
    EXPECT_EQ(Coins() + " " + Gems(), "1,000 5");
    player.CurrenciesData->SoftCurrency = player.CurrenciesData->HardCurrency = 3'000'000'000;
    header.UpdateCurrency();
    EXPECT_EQ(Coins() + " " + Gems(), "2,000,000,000 3,000,000,000");
    player.CurrenciesData->SoftCurrency = 1000;
    player.CurrenciesData->HardCurrency = 5;
    header.UpdateCurrency();

    player.CurrenciesData->SpendSoftCurrency(120, false);
    player.CurrenciesData->SpendHardCurrency(1, false);
    EXPECT_EQ(Coins() + " " + Gems(), "995 4") << "it counts down";
    world.RunFor(0.5);
    EXPECT_EQ(Coins(), "880");

    screens.Hide<UIHeader>();
    world.RunFor(0.5);
    player.CurrenciesData->SpendSoftCurrency(80, false);
    screens.Show<UIHeader>();
    EXPECT_EQ(Coins(), "800");
}

TEST_F(MenuTest, TheHeaderSlidesOutAndIn) {
    const auto y = [&] { return header.rootRectTransform->AnchoredPosition().y; };
    header.StartHidingHeader();
    world.RunFor(0.1);
    EXPECT_GT(y(), 134);
    EXPECT_LT(y(), 384);
    world.RunFor(1.5);
    EXPECT_EQ(y(), 384);
    header.SetHeaderOutOfScreen();
    EXPECT_EQ(y(), 400);
    header.StartShowingHeader();
    world.RunFor(1.5);
    EXPECT_EQ(y(), 134);
}

TEST_F(MenuTest, PagesChooseWhatTheHeaderShows) {
    using Layout = UIHeader::Layout;
    struct Case {
        Layout layout;
        bool options, news, title, icon;
    };
    for (auto [layout, options, news, title, icon] :
         {Case{Layout::ShowPageName, false, true, true, false}, Case{Layout::ShowPageNameAndIcon, false, true, true, true},
          Case{Layout::HideNewsfeed, true, false, false, false}, Case{Layout::HideAll, false, false, false, false},
          Case{Layout::AllButtons, true, true, false, false}}) {
        SCOPED_TRACE(static_cast<int>(layout));
        header.SetupLayout(layout);
        EXPECT_EQ(header.OptionsElement->IsActive(), options);
        EXPECT_EQ(header.NewsCurrencyButton->IsActive(), news);
        EXPECT_EQ(header.PageDescriptionText->Object().IsActive(), title);
        EXPECT_EQ(header.PageDescriptionIcon->Object().IsActive(), icon);
    }
}

// Coins and gems that fly in

class FlightTest : public MenuTest {
protected:
    /// As features do it: the flight begins, then the balance grows.
    void Grant(int amount, UICurrencyAnimationData::CurrencyTypes currency, bool isUpgrade = false) {
        CurrenciesData& balances = *player.CurrenciesData;
        const uint64_t before = currency == coins ? balances.SoftCurrency : balances.HardCurrency;
        screens.Show<UICurrencyFeedback>()->AddCurrency(static_cast<int>(before), amount, currency, {3, 4, 0}, isUpgrade);
        if (currency == coins)
            balances.AddSoftCurrency(amount);
        else
            balances.AddHardCurrency(amount);
    }
    void ExpectLanded() {
        world.RunFor(4);
        EXPECT_FALSE(screens.Get<UICurrencyFeedback>()->IsShown());
        EXPECT_EQ(screens.Popups().ActivePopupsCount(), 0);
        const std::string shown = Coins() + " " + Gems();
        header.UpdateCurrency();
        EXPECT_EQ(shown, Coins() + " " + Gems()) << "the flight ends at the player's balance";
    }
};

TEST_F(FlightTest, EndsAtTheNewBalance) {
    struct Case {
        uint64_t before;
        int amount;
        UICurrencyAnimationData::CurrencyTypes currency;
        int arrivals;
    };
    for (auto [before, amount, currency, arrivals] :
         {Case{1000, 100, coins, 6}, Case{0, 20'000'000, coins, 14}, Case{5, 3, gems, 3}, Case{5, 4, gems, 4}, Case{0, 20'000, gems, 10},
          Case{1'999'999'990, 20, coins, 6}, Case{2'000'000'000, 20, coins, 6}, Case{1000, 0, coins, 0}}) {
        SCOPED_TRACE(testing::Message() << before << " + " << amount);
        (currency == coins ? player.CurrenciesData->SoftCurrency : player.CurrenciesData->HardCurrency) = before;
        header.UpdateCurrency();
        world.heard.clear();
        Grant(amount, currency);
        ExpectLanded();
        const std::string sound = currency == coins ? "reward_coins_increase_single" : "reward_gems_increase";
        int heard = 0;
        for (size_t at = world.heard.find(sound); at != std::string::npos; at = world.heard.find(sound, at + 1)) heard++;
        EXPECT_EQ(heard, arrivals);
    }
}

TEST_F(FlightTest, MoreGemsThanTheCounterHolds) {
    player.CurrenciesData->HardCurrency = 1'999'999'999;
    header.UpdateCurrency();
    Grant(5, gems);
    world.RunFor(1);
    EXPECT_FALSE(screens.Get<UICurrencyFeedback>()->IsShown());
    EXPECT_EQ(Gems(), "2,000,000,000");
}

TEST_F(FlightTest, EndsThereWhateverComesBetween) {
    const std::pair<const char*, std::function<void()>> events[] = {
        {"another flight", [&] { Grant(700, coins), Grant(3, gems, true); }},
        {"a payment", [&] { player.CurrenciesData->SpendSoftCurrency(300, false); }},
        {"another flight, and the new balance is shown", [&] { Grant(700, coins), header.UpdateCurrency(); }},
        {"a payment that flies out",
         [&] {
             const auto before = static_cast<int>(player.CurrenciesData->SoftCurrency);
             player.CurrenciesData->SpendSoftCurrency(300, false);
             screens.Show<UICurrencyFeedback>()->BetCurrency(before, 300, coins, {3, 2, 0});
         }},
        {"a payment, and another flight", [&] { player.CurrenciesData->SpendSoftCurrency(300, false), Grant(20, coins); }},
        {"all popups go", [&] { screens.HideAll<UIPopup>(); }},
        {"it is stopped", [&] { screens.Get<UICurrencyFeedback>()->StopFeedbackAnimation(); }},
        {"another popup", [&] { screens.Show<UIExtraPopup>(), screens.Hide<UIExtraPopup>(); }},
        {"the header comes anew", [&] { screens.Hide<UIHeader>(), screens.Show<UIHeader>(); }},
    };
    for (const auto& [name, happen] : events)
        for (double moment : {0.0, 0.1, 0.5, 0.9}) {
            SCOPED_TRACE(testing::Message() << name << " after " << moment);
            Grant(500, coins);
            world.RunFor(moment);
            happen();
            ExpectLanded();
        }
}

// The footer

TEST_F(MenuTest, OneButtonOfTheFooterIsSelected) {
    using Id = UIFooter::FooterButtonIds;
    footer.SelectButton(Id::Home);
    footer.SelectButton(Id::Shop);
    std::string selected;
    for (const UIFooterButton* button : footer.Object().GetAllInChildren<UIFooterButton>())
        if (button->IsSelected()) selected += button->Object().name;
    EXPECT_EQ(selected, "Shop");

    UIFooterButton& shop = *footer.Object().FindDeep("Shop")->Get<UIFooterButton>();
    EXPECT_TRUE(shop.GoBg->IsActive());
    EXPECT_FALSE(shop.bt->IsInteractable());
    footer.ForceDeselectButton(Id::Shop);
    EXPECT_FALSE(shop.GoBg->IsActive() || shop.bt->IsInteractable());
    footer.SelectButton(Id::Shop);
    EXPECT_TRUE(shop.GoBg->IsActive());
}

TEST_F(MenuTest, TheWayHomeBouncesUntilThePlayerComes) {
    ClipPlayer& home = *footer.Object().FindDeep("Home")->Get<ClipPlayer>();
    const auto bouncesAfter = [&](double seconds) {
        world.RunFor(seconds);
        return home.IsPlaying("UIFooter@ButtonBounce");
    };
    footer.SelectButton(UIFooter::FooterButtonIds::Shop);
    footer.StartMainButtonWobble();
    EXPECT_TRUE(bouncesAfter(0.1));
    EXPECT_FALSE(bouncesAfter(2));
    EXPECT_TRUE(bouncesAfter(2));
    footer.Signal_OnHome();
    EXPECT_FALSE(bouncesAfter(4.1));
}

struct Promotions : Feature<IPromotions> {
    ShopBadge badge;
    ShopBadge GetShopBadge() const override { return badge; }
    bool IsOfferActive(const std::string&) const override { return isOutOfCoins; }
    bool WantsStartPagePopup() const override { return false; }
    std::string LobbyButtonLayout() const override { return {}; }
    bool isOutOfCoins = false;
};

struct Boxes : Feature<IBoxes> {
    int amount = 0;
    std::vector<Slot> slots;
    int GetBoxAmount() const override { return amount; }
    std::vector<Slot> TimedBoxesSlots() const override { return slots; }
    Sprite* IconOf(const std::string&) const override { return nullptr; }
};

TEST_F(MenuTest, BadgesOfTheShop) {
    using Badge = IPromotions::ShopBadge;
    Promotions promotions;
    Boxes boxes;
    struct Case {
        int boxes, promotions;
        Badge::State state;
        bool entered;
        const char* number;
        const char* bubble;
    };
    for (auto [owned, active, state, entered, number, bubble] :
         {Case{0, 0, Badge::Inactive, false, "", ""}, Case{3, 0, Badge::FullBadge, false, "3", ""},
          Case{0, 2, Badge::MiniBadge, false, "2", ""}, Case{1, 2, Badge::MiniBadge, true, "1", ""},
          Case{1, 2, Badge::FullBadge, false, "3", "New deal!"}, Case{1, 2, Badge::NoBadge, false, "1", ""}}) {
        SCOPED_TRACE(testing::Message() << owned << " boxes, " << active << " promotions, state " << state);
        boxes.amount = owned;
        promotions.badge = {.state = state, .activePromotions = active, .hasEnteredShop = entered};
        footer.OnRefreshBadgeState();
        EXPECT_EQ(Says("miniBadgeGO"), number);
        EXPECT_EQ(Says("badgeNewDealGO"), bubble);
    }

    promotions.badge = {.state = Badge::FullBadge, .activePromotions = 1};
    footer.OnRefreshBadgeState();
    for (const auto tap : {&UIFooter::Signal_OnShop, &UIFooter::Signal_OnNewDealClicked}) {
        (footer.*tap)();
        EXPECT_NE(screens.FindShown("UIComingSoonPopup"), nullptr) << "a deal that can't be shown yet closes the shop";
        screens.HideAll<UIPopup>();
    }
}

// The boxes bar

TEST_F(MenuTest, BoxesComeAndGo) {
    world.AddLayout("UIBoxItem", R"(<place type="TestBox"/>)");
    Boxes boxes;
    SceneObject& canvas = world.Show(R"(<boxesBar name="bar"/>)");
    const auto slots = [&] {
        std::string seen;
        for (int i = 0; i < 4; i++) {
            const SceneObject& slot = *canvas.FindDeep("slot" + std::to_string(i));
            seen += slot.FindDeep("box" + std::to_string(i)) ? 'B' : '-';
            EXPECT_NE(slot.FindDeep("empty")->IsActive(), seen.back() == 'B');
        }
        return seen;
    };
    using Slot = IBoxes::Slot;
    EXPECT_EQ(slots(), "----");
    boxes.slots = {Slot::Empty, Slot::Filled, Slot::Unlocking, Slot::Empty};
    boxes.OnTimedBoxStateChanged.Raise();
    EXPECT_EQ(slots(), "-BB-");
    TestBox::updates = 0;
    world.RunFrame();
    EXPECT_EQ(TestBox::updates, 1) << "only the one that is unlocking counts down";
    boxes.slots = {Slot::Filled, Slot::Empty, Slot::Empty, Slot::Empty};
    boxes.OnTimedBoxStateChanged.Raise();
    world.RunFrame();
    EXPECT_EQ(slots(), "B---");
    canvas.GetInChildren<UIBoxesBar>()->OnClose();
    world.RunFrame();
    EXPECT_EQ(slots(), "----");
}

TEST_F(MenuTest, ThePictureOfAnybody) {
    struct Pictures : Feature<ISpriteCache> {
        Sprite* GetSpriteFromCache(const std::string& url, const char*, int, Received received, Failed failed) override {
            found = [=](Sprite* sprite) { received(sprite, url); };
            lost = [=] { failed(url); };
            return requests++, nullptr;
        }
        std::function<void(Sprite*)> found;
        std::function<void()> lost;
        int requests = 0;
    } pictures;
    Sprite &anna = *Sprite::Find("icon_hand"), &ben = *Sprite::Find("panel_dark");
    SceneObject& row = world.Show(R"(<image sprite="white"><UserPicture/></image>)");
    UserPicture& picture = *row.GetInChildren<UserPicture>();
    const ImageView& image = *row.GetInChildren<ImageView>();
    picture.Show("anna");
    const auto annaCame = pictures.found;
    picture.Show("ben");
    picture.Show("ben");
    EXPECT_EQ(pictures.requests, 2);
    annaCame(&anna);
    EXPECT_NE(image.GetSprite(), &anna) << "the row shows somebody else by now";
    pictures.lost();
    world.RunFor(1.1);
    EXPECT_EQ(pictures.requests, 3) << "once more";
    pictures.found(&ben);
    EXPECT_EQ(image.GetSprite(), &ben);

    golf::session_state session;
    session.user_id = "the player";
    player.Initialize(session, true);
    picture.Show("the player");
    EXPECT_NE(image.GetSprite(), &anna);
    pictures.found(&anna);
    EXPECT_EQ(image.GetSprite(), &anna) << "his own shows as soon as it is there";
}

// Popups that open by themselves

struct Match : Feature<IMatchState> {
    bool isOffgame = true;
    bool IsOffgame() const override { return isOffgame; }
};

struct PrizePopup : Feature<IPrizePopup> {
    std::string shown;
    void Show(const Prize& prize) override {
        shown += prize.titleKey + " " + std::to_string(prize.item->quantity) + " of " + std::to_string(prize.item->id) + "; ";
        UIManager::Instance->Show<UIExtraPopup>();
    }
};

class AutomaticPopupsTest : public MenuTest {
protected:
    void ClosePopup() {
        screens.HideAll<UIPopup>();
        world.RunFrame();
    }
    Match match;
    UIPopupPriorityManager& chooser = *UIPopupPriorityManager::GetOrCreate();
};

TEST_F(AutomaticPopupsTest, OneAtATimeInTheirOrder) {
    struct Reason : Tracked {
        std::string* opened;
        char name;
        bool isDue = true;
        void Open() {
            if (!std::exchange(isDue, false)) return;
            *opened += name;
            UIManager::Instance->Show<UIExtraPopup>();
        }
    };
    std::string opened;
    Reason bank, news, award;
    int covered = 0;
    chooser.HomePageCovered.Do(this, [&] { covered++; });
    for (auto [reason, turn, name] : {std::tuple{&bank, AutomaticPopup::PiggyBank, 'b'}, std::tuple{&news, AutomaticPopup::WhatsNew, 'n'},
                                      std::tuple{&award, AutomaticPopup::LeaderboardPrize, 'a'}}) {
        reason->opened = &opened;
        reason->name = name;
        chooser.TurnOf(turn).Once(reason, &Reason::Open);
    }
    match.isOffgame = false;
    world.RunFrame();
    EXPECT_EQ(opened, "");
    match.isOffgame = true;
    world.RunFrame();
    EXPECT_EQ(opened, "a");
    EXPECT_GT(covered, 0);
    world.RunFor(0.5);
    EXPECT_EQ(opened, "a");
    ClosePopup();
    EXPECT_EQ(opened, "an");
    ClosePopup();
    EXPECT_EQ(opened, "anb");
}

TEST_F(AutomaticPopupsTest, PrizesOfTheSession) {
    PrizePopup prizes;
    golf::session_state state;
    state.upgrade_bonus = golf::user_info_update{};
    state.upgrade_bonus->type = golf::user_info_update::coins;
    state.upgrade_bonus->delta_amount = 500;
    state.daily_bonus_type = golf::session_state::cash;
    state.daily_bonus_quantity = 7;
    chooser.OnSessionStateReceived(state);
    EXPECT_EQ(player.CurrenciesData->SoftCurrency, 500u) << "it comes back when the player collects it";

    Promotions promotions;
    promotions.isOutOfCoins = true;
    chooser.OnDailyBonusReceived();
    world.RunFrame();
    EXPECT_EQ(prizes.shown, "upgrade_prize_title 500 of 8000; ");
    promotions.isOutOfCoins = false;
    world.RunFrame();
    ClosePopup();
    ClosePopup();
    EXPECT_EQ(prizes.shown, "upgrade_prize_title 500 of 8000; gift_first_session_gift 7 of 8001; ") << "each comes once";
}

TEST_F(AutomaticPopupsTest, ABoardOfThePlatformHoldsTheGame) {
    struct Board : Tracked, INativePopup {
        bool isUp = false;
        bool IsShowingNativePopup() const override { return isUp; }
    } board;
    chooser.Watch(board);
    board.isUp = true;
    world.RunFrame();
    EXPECT_TRUE(screens.Get<UIInputBlockingPopup>()->IsShown());
    board.isUp = false;
    world.RunFrame();
    EXPECT_FALSE(screens.Get<UIInputBlockingPopup>()->IsShown());
}

}  // namespace
