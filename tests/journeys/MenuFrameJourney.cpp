// The frame of the menu in a player's hands: every button answers, and no screen gets stuck, doubled or dead.
#include "Feature.h"
#include "config/player/PlayerData.h"
#include "core/text/StringUtils.h"
#include "engine/canvas/Pointer.h"
#include "engine/device/Input.h"
#include "engine/math/Random.h"
#include "engine/objects/Layout.h"
#include "engine/storage/Files.h"
#include "journeys/Journey.h"
#include "menu/UICurrencyFeedback.h"
#include "menu/UIFooter.h"
#include "menu/UIFreeCoinsButton.h"
#include "menu/UIHeader.h"
#include "menu/doors/FreeCoins.h"
#include "menu/doors/VideoLadder.h"
#include "ui/popups/UIExtraPopup.h"
#include "ui/popups/UIFeedbackButtonsPopup.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/screens/UIManager.h"

using KDT::Core::StringUtils::FormatGroupSeparator;

/// A main page as features build them: it selects its button of the footer.
class MenuFramePage : public UIPage {
public:
    void InvokeShowStart() override {
        UIPage::InvokeShowStart();
        UIManager::Instance->Show<UIHeader>();
        UIManager::Instance->Show<UIFooter>()->SelectButton(UIFooter::FooterButtonIds::Leaderboard);
    }
};
REGISTER(MenuFramePage, UIPage) {}

namespace {

class MenuFrameJourney : public testing::Test {
protected:
    void SignIn() {
        journey.StartGame();
        ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsHome(); }));
        journey.Pass(1);
        const std::string layouts = Files::PlayerFolder() + "/layouts";
        Files::Write(layouts + "/MenuFramePage.xml",
                     R"(<place type="MenuFramePage" anchor="Fill" show="pageShow" hide="pageHide"><CanvasGroup/></place>)");
        Layout::AddFolder(layouts);
    }

    static UIManager& Screens() { return *UIManager::Instance; }
    static bool IsHome() { return UIManager::Instance && Screens().FindShown("UIMain"); }
    static int PopupsUp() { return Screens().Popups().ActivePopupsCount(); }

    /// Buttons that a finger reaches now.
    std::vector<Button*> ButtonsInSight() const {
        std::vector<Button*> buttons = Screens().CanvasForeground->Object().GetAllInChildren<Button>();
        std::erase_if(buttons, [](Button* button) {
            const SceneObject* touched = Pointer::ObjectAt(MiddleOf(*button));
            return !button->CanBeUsed() || !touched || !touched->IsChildOf(button->Object());
        });
        return buttons;
    }
    static Vector2 MiddleOf(const Button& button) {
        const RectPlace& place = RectPlace::Of(button.Object());
        return place.ToScreen(place.Area().Center());
    }
    static std::string PathOf(const SceneObject& object) { return (object.Parent() ? PathOf(*object.Parent()) + "/" : "") + object.name; }

    void Back() {
        Input::Press(Key::Back);
        journey.Pass(0.5);
    }
    /// As a player who has enough of it. Coins and gems that still fly may land first.
    void ReturnHome() {
        journey.Pass(0.5);  // a footer that is leaving leads nowhere
        journey.Until([] { return !Screens().FindShown("UILoadingScreen") && !Screens().FindShown("UIInputBlockingPopup"); });
        for (int i = 0; i < 30 && Screens().FindShown("UICurrencyFeedback"); i++) journey.Pass(0.1);
        for (int i = 0; i < 20 && PopupsUp() > 0; i++) Back();
        if (!IsHome() && !journey.Sees("Home")) Back();  // a page without the footer
        if (!IsHome()) journey.Tap("Home");
        journey.Pass(1);
    }
    void ExpectHomeInOrder() {
        ASSERT_TRUE(IsHome());
        EXPECT_EQ(PopupsUp(), 0);
        EXPECT_TRUE(Screens().Get<UIHeader>()->IsShown() && Screens().Get<UIFooter>()->IsShown());
        std::string up;
        int pages = 0;
        for (const SceneObject* screen : Screens().CanvasForeground->Object().Children()) {
            if (!screen->IsActive()) continue;
            up += screen->name + " ";
            pages += screen->Get<UIPage>() != nullptr;
        }
        EXPECT_EQ(pages, 1) << up;
        const CurrenciesData& balances = *PlayerData::Instance()->CurrenciesData;
        EXPECT_EQ(Screens().Get<UIHeader>()->SoftCurrencyText->GetText(), FormatGroupSeparator(balances.SoftCurrency));
        EXPECT_EQ(Screens().Get<UIHeader>()->HardCurrencyText->GetText(), FormatGroupSeparator(balances.HardCurrency));
    }

    Journey journey;
};

}  // namespace

TEST_F(MenuFrameJourney, EveryButtonAnswers) {
    SignIn();
    ExpectHomeInOrder();
    std::vector<Ref<Button>> buttons;
    for (Button* button : ButtonsInSight()) buttons.emplace_back(button);
    EXPECT_GE(buttons.size(), 8u) << "options, news, the lucky shot, two ways to play, and four pages to go to";
    for (const Ref<Button>& button : buttons) {
        SCOPED_TRACE(PathOf(button->Object()));
        Input::Tap(MiddleOf(*button));
        journey.Pass(0.5);
        EXPECT_TRUE(PopupsUp() > 0 || !IsHome() || journey.Sees("balloon")) << "nothing happened";
        ReturnHome();
        ExpectHomeInOrder();
    }
}

// Taps, the back key and popups in any order and at any moment, also while screens move.
TEST_F(MenuFrameJourney, NothingGetsStuck) {
    SignIn();
    Random random(7);
    const auto fly = [](UICurrencyAnimationData::CurrencyTypes currency) {
        CurrenciesData& balances = *PlayerData::Instance()->CurrenciesData;
        const bool isHard = currency == UICurrencyAnimationData::Hard;
        const uint64_t before = isHard ? balances.HardCurrency : balances.SoftCurrency;
        Screens().Show<UICurrencyFeedback>()->AddCurrency(static_cast<int>(before), 25, currency, {3, 4, 0});
        isHard ? balances.AddHardCurrency(25) : balances.AddSoftCurrency(25);
    };
    const std::function<void()> actions[] = {
        [] { Input::Press(Key::Back); },
        [&] {
            std::vector<Button*> buttons = ButtonsInSight();
            std::erase_if(buttons, [](Button* button) { return button->Object().name == "btLuckyShot"; });  // it leads out of the menus
            if (!buttons.empty()) Input::Tap(MiddleOf(*buttons[static_cast<size_t>(random.Whole(0, static_cast<int>(buttons.size())))]));
        },
        [] { Screens().Show<UIExtraPopup>(); },
        [] { Screens().Hide<UIExtraPopup>(); },
        [] { Screens().Show<UIFeedbackMessage>()->Setup("feedback_error", true); },
        [] { Screens().Hide<UIFeedbackMessage>(); },
        [] { UIFeedbackButtonsPopup::SetupAndShow("feedback_error", "menu_yes", "menu_no", {}); },
        [] { Screens().HideAll<UIPopup>(); },
        [] { Screens().Show("UIMain"); },
        [] { Screens().Show<MenuFramePage>(); },
        [&] { fly(UICurrencyAnimationData::Soft); },
        [&] { fly(UICurrencyAnimationData::Hard); },
        [] { PlayerData::Instance()->CurrenciesData->SpendSoftCurrency(10, false); },
        [] { PlayerData::Instance()->CurrenciesData->SpendHardCurrency(20, false); },
    };
    constexpr double pauses[] = {0, 0, 0.02, 0.05, 0.1, 0.2, 0.4};
    for (int round = 0; round < 30; round++) {
        SCOPED_TRACE(testing::Message() << "round " << round);
        for (int i = 0; i < 25; i++) {
            actions[random.Whole(0, std::size(actions))]();
            journey.Pass(pauses[random.Whole(0, std::size(pauses))]);
        }
        ReturnHome();
        ExpectHomeInOrder();
        if (HasFailure()) return;
    }
}

TEST_F(MenuFrameJourney, TheNextFreeReward) {
    SignIn();
    struct FreeCoins : Feature<IFreeCoins> {
        bool chest = false, coins = false;
        float coinsIn = -1;
        bool IsFreeChestBonusReady() const override { return chest; }
        bool IsFreeCoinsBonusReady() const override { return coins; }
        float TimeToNextFreeCoinsBonus() const override { return coinsIn; }
    } free;
    using Video = golf::video_progressive;
    struct Videos : Feature<IVideoLadder> {
        std::optional<Video> ladder;
        const Video* Ladder() const override { return ladder ? &*ladder : nullptr; }
        int GetResetTime() const override { return ladder->cooldown; }
        void Watch() override {}
    } videos;
    UIFreeCoinsButton& button = *Screens().CanvasForeground->Object().GetAllInChildren<UIFreeCoinsButton>(true).front();
    button.Object().SetActive(true);  // although there is no shop yet

    using Reward = UIFreeCoinsButton::RewardStatus;
    struct Case {
        bool chest, coins;
        float coinsIn;
        std::optional<Video> video;
        Reward reward;
        const char* ready;
        const char* countdown;
    };
    for (const auto& [chest, coins, coinsIn, video, reward, ready, countdown] :
         {Case{true, true, 0, {}, Reward::Chest, "2", ""}, Case{false, true, 0, {}, Reward::Coins, "1", ""},
          Case{false, false, 300, Video{.prize_index = 0}, Reward::Ads, "", ""}, Case{false, false, 300, {}, Reward::Coins, "", "05m 00s"},
          Case{false, false, 120, Video{.cooldown = 0, .prize_index = 1}, Reward::Ads, "", ""},
          Case{false, false, 120, Video{.cooldown = 60, .prize_index = 1}, Reward::Coins, "", "02m 00s"}}) {
        SCOPED_TRACE(testing::Message() << chest << coins << " " << coinsIn);
        free.chest = chest, free.coins = coins, free.coinsIn = coinsIn;
        videos.ladder = video;
        button.SetupFreeCoins();
        const auto read = [](const Text& text) { return text.Object().IsActive() ? text.GetText() : ""; };
        EXPECT_EQ(button.CurrentReward(), reward);
        EXPECT_EQ(read(*button.TfFreeCoinsCounter), ready);
        EXPECT_EQ(read(*button.TfButtonSubtitle), countdown);
    }

    free.coinsIn = 2;
    videos.ladder.reset();
    button.SetupFreeCoins();
    free.coins = true;
    journey.Pass(3);
    EXPECT_EQ(button.TfFreeCoinsCounter->GetText(), "1") << "it looks again when its time has come";
}
