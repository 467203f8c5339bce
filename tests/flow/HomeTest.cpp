#include <gmock/gmock.h>

#include "Feature.h"
#include "config/FeatureSwitches.h"
#include "config/GeneralValues.h"
#include "config/GolfABTests.h"
#include "config/player/PlayerData.h"
#include "engine/canvas/Button.h"
#include "flow/home/UIMain.h"
#include "menu/doors/Gifts.h"
#include "menu/doors/LuckyShot.h"
#include "net/session/OnSessionState.h"
#include "progression/missions/GolfMissionsManager.h"
#include "ui/UiWorld.h"
#include "ui/popups/UIExtraPopup.h"

namespace {

struct Gifts : Feature<IGifts> {
    int CountWaiting() const override { return waiting; }
    int waiting = 0;
};
struct Pictures : Feature<ISpriteCache> {
    Sprite* GetSpriteFromCache(const std::string&, const char*, int, Received, Failed) override { return requests++, nullptr; }
    int requests = 0;
};
struct LuckyShot : Feature<ILuckyShot> {
    void RequestUpdate() override { requests++; }
    void StartGameLuckyShot() override { starts++; }
    int requests = 0, starts = 0;
};

class HomeTest : public testing::Test, public Tracked {
protected:
    HomeTest() { Open(); }
    void Open() {
        screens.Show<UIMain>();
        world.RunFor(1);
    }
    void Tap(const std::string& name) {
        world.Tap(*home.Object().FindDeep(name));
        world.RunFor(0.5);
    }
    bool Sees(const std::string& name) const { return home.Object().FindDeep(name)->IsActive(); }

    UiWorld world;
    UIManager& screens = world.Screens();
    PlayerData& player = SceneObject::Create("Player").Add<PlayerData>();
    GolfMissionsManager& missions = SceneObject::Create("Missions").Add<GolfMissionsManager>();
    UIMain& home = *screens.Get<UIMain>();
};

TEST_F(HomeTest, CountsTheGiftsOfFriends) {
    Gifts gifts;
    gifts.waiting = 3;
    home.UpdateGiftsUI();
    EXPECT_FALSE(Sees("GiftCounterGo")) << "a guest has no friends yet";

    player.LoginData.realm = golf::create_session::facebook;
    screens.HideAll<UIPage>();
    Open();
    EXPECT_TRUE(Sees("GiftCounterGo"));
    EXPECT_EQ(home.TfGiftCounter->GetText(), "3");
    gifts.waiting = 0;
    gifts.OnUiRefreshRequested.Raise();
    EXPECT_FALSE(Sees("GiftCounterGo"));
}

TEST_F(HomeTest, ANewSessionBringsThePlayersNameAndPicture) {
    Pictures pictures;
    player.CoreDetails->DisplayName = "Robin";
    OnSessionState::OnSessionStateAction.Raise();
    EXPECT_EQ(home.UIUserElement->TfPlayerName->GetText(), "Robin");
    EXPECT_EQ(pictures.requests, 1);
}

TEST_F(HomeTest, SomePlayersHaveNoMissions) {
    const auto play = [&](const char* missionsGroup) {
        GolfABTests::SetGroups({{"daily_missions", missionsGroup}});
        MissionsFeatureConfig::Init();
        Open();
    };
    screens.HideAll<UIPage>();
    play("Control");
    EXPECT_FALSE(Sees("btMissions"));
    EXPECT_TRUE(Sees("btGifts"));
    screens.HideAll<UIPage>();
    play("A");
    EXPECT_TRUE(Sees("btMissions"));
}

TEST_F(HomeTest, RushMatchesOpenAtALevel) {
    const auto play = [&](const char* rushGroup, int level) {
        GolfABTests::SetGroups({{"rush", rushGroup}});
        RushGameplayTypeConfig::Init();
        player.ActivityDetails->SetLevel(level);
        screens.HideAll<UIPage>();
        Open();
    };
    const int neededLevel = GeneralValues::GetMinThresholdForRush();
    play("A", neededLevel - 1);
    EXPECT_TRUE(Sees("lockedGO"));
    EXPECT_THAT(home.Object().FindDeep("TfRushButtonSubtitle")->Get<Text>()->GetText(), testing::HasSubstr(std::to_string(neededLevel)));
    play("A", neededLevel);
    EXPECT_FALSE(Sees("lockedGO"));
    play("B", neededLevel);
    EXPECT_FALSE(Sees("btRush"));
    EXPECT_EQ(home.TfStandardButton->GetText(), LocalizationManager::GetLocaleString("menu_play"));
    play("Control", 1);
    EXPECT_TRUE(Sees("btRush") && !Sees("lockedGO"));
}

TEST_F(HomeTest, TheLuckyShotWaitsForTheServer) {
    Tap("btLuckyShot");
    EXPECT_TRUE(screens.FindShown("UIComingSoonPopup")) << "it isn't part of the game yet";
    screens.HideAll<UIPopup>();
    world.RunFor(0.5);

    LuckyShot luckyShot;
    Tap("btLuckyShot");
    Tap("btLuckyShot");
    EXPECT_EQ(luckyShot.requests, 1);
    luckyShot.OnUpdateResponse.Raise();
    luckyShot.OnUpdateResponse.Raise();
    EXPECT_EQ(luckyShot.starts, 1);

    // No answer: the player is told after a while and can go on, and a late one starts nothing.
    Tap("btLuckyShot");
    EXPECT_EQ(screens.Popups().ActivePopupsCount(), 1);
    world.RunFor(11);
    EXPECT_TRUE(screens.FindShown("UIFeedbackMessage"));
    EXPECT_EQ(screens.Popups().ActivePopupsCount(), 1) << "the sign of the wait is gone";
    screens.Hide("UIFeedbackMessage");
    world.RunFor(0.5);
    EXPECT_EQ(screens.Popups().ActivePopupsCount(), 0);
    luckyShot.OnUpdateResponse.Raise();
    EXPECT_EQ(luckyShot.starts, 1);

    // Nor does the wait outlive the page.
    Tap("btLuckyShot");
    screens.HideAll<UIPage>();
    world.RunFor(0.5);
    EXPECT_EQ(screens.Popups().ActivePopupsCount(), 0);
}

Rect OnScreen(const SceneObject& object) {
    const RectPlace& place = *RectPlace::Find(object);
    const Rect area = place.Area();
    const Vector2 from = place.ToScreen({area.XMin(), area.YMin()}), to = place.ToScreen({area.XMax(), area.YMax()});
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

TEST(HomePage, FitsEveryPhone) {
    struct Phone {
        int width, height;
    };
    for (auto [width, height] : {Phone{640, 960}, Phone{720, 1280}, Phone{1080, 2340}}) {
        SCOPED_TRACE(testing::Message() << width << "x" << height);
        UiWorld world(width, height);
        SceneObject::Create("Player").Add<PlayerData>();
        SceneObject::Create("Missions").Add<GolfMissionsManager>();
        world.Screens().Show<UIMain>();
        world.RunFor(1);
        const std::vector<Button*> buttons = world.Screens().CanvasForeground->Object().GetAllInChildren<Button>();
        EXPECT_GT(buttons.size(), 15u);
        for (const Button* button : buttons) {
            SCOPED_TRACE(button->Object().name);
            const Rect area = OnScreen(button->Object());
            EXPECT_TRUE(area.XMin() > -0.5f && area.XMax() < static_cast<float>(width) + 0.5f) << "cut off at a side";
            for (const Button* other : buttons)
                EXPECT_TRUE(other == button || !OnScreen(other->Object()).Overlaps(area)) << "lies over " << other->Object().name;
        }
    }
}

}  // namespace
