// Players who do anything at any moment: tap, drag, go back, leave, lose the link. Nothing may break, hold them for ever or cost them
// anything.
#include <cstdlib>
#include <random>

#include "config/player/PlayerData.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/RectPlace.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "journeys/SignIn.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Message.h"
#include "server/Client.h"
#include "server/rewards/Drops.h"
#include "server/rewards/Missions.h"
#include "server/rewards/PiggyBanks.h"
#include "social/rooms/FriendsChallenges.h"
#include "ui/screens/UIManager.h"

namespace {

struct Wanderers {
    unsigned first = 1, count = 3;
    int steps = 40;
};
/// More of them by hand: WANDER=100,50,300 journeys --gtest_filter=*Wandering* takes the seeds 100 to 149, 300 steps each.
/// With BREAKS=60, too, one message in sixty is the last one of its link, as for somebody in a train, and the server goes away more often.
Wanderers Chosen() {
    Wanderers chosen;
    if (const char* wish = std::getenv("WANDER")) std::sscanf(wish, "%u,%u,%d", &chosen.first, &chosen.count, &chosen.steps);
    return chosen;
}
int MessagesUntilLinkBreaks() {
    const char* wish = std::getenv("BREAKS");
    return wish ? std::atoi(wish) : 0;
}

class WanderingJourney : public testing::TestWithParam<unsigned> {
protected:
    static constexpr double patience = 100;  // seconds of trying everything before somebody ends the game for good

    WanderingJourney() : chance(GetParam()), journey(Game::Show::Nothing, GetParam() % 3 ? Journey::Player::Known : Journey::Player::New) {
        SeedServer();
    }
    ~WanderingJourney() override {
        std::string story;
        for (const std::string& line : diary) story += "\n  " + line;
        if (!HasFailure()) return;
        ADD_FAILURE() << "what was done, seed " << GetParam() << ":" << story;
        journey.TakePicture("wandering_" + std::to_string(GetParam()));
    }

    /// They have friends and presents; some begin with two of them in a room.
    void MeetFriends() {
        SignIn(journey);
        if (GetParam() % 2 == 0 || HasFailure()) return;
        std::vector<std::string> here;
        for (const auto& one : FriendsManager::Instance()->Friends().AllFriends())
            if (one->StatusDetails.IsOnline && here.size() < 2) here.push_back(one->CoreDetails.Id);
        FriendsChallenges::Instance()->ChallengeFriendsOnline(here);
        Wait(5);
    }

    /// They have played for weeks: everything can be bought, claimed or opened.
    void BecomeRich() {
        const std::string id = PlayerData::Instance()->Id();
        journey.Server().Run([&] {
            Client& client = *journey.Server().Find(id);
            client.player.state.user_level = 6;
            for (const auto& [product, count] : {std::pair{Player::Coins, 20'000}, {Player::Cash, 3000}, {3000, 2}, {3002, 1}, {6001, 30}})
                Drops::GiveProduct(client.player, product, count, client.server.sheets);
            for (const char* slot : {"slot_1", "slot_2", "slot_3", "big_chest"}) Missions(client.server, client.player).Score(slot, 40);
            PiggyBanks::OnBoxOpened(client, 3002);
        });
        StartAgain();
    }

    void SeedServer() {
        journey.Server().Run([&] { journey.Server().random.seed(GetParam()); });
    }
    void LetLinkBreak() {
        journey.Server().Run([&] {
            journey.Server().CutAfter = [random = std::mt19937(GetParam())](Fault::Direction, const golf::req&) mutable {
                const int messages = MessagesUntilLinkBreaks();
                return messages > 0 && std::uniform_int_distribution(1, messages)(random) == 1;
            };
        });
    }
    int Any(int count) { return std::uniform_int_distribution(0, count - 1)(chance); }
    double Between(double least, double most) { return std::uniform_real_distribution(least, most)(chance); }
    Vector2 AnyPlace() { return {static_cast<float>(Between(0, Screen::Width())), static_cast<float>(Between(0, Screen::Height()))}; }
    void Write(const std::string& what) { diary.push_back(what + "   [" + Situation() + "]"); }

    /// What tells a player that something has changed.
    std::string Situation() const {
        std::string situation;
        if (UIManager::Instance)
            for (const Ref<UIObject>& screen : UIManager::Instance->GetAllActiveObjects())
                if (screen) situation += screen->Object().name + " ";
        if (const GameStatus* game = GameStatus::Instance()) situation += std::to_string(static_cast<int>(game->CurrentGameState()));
        if (const Match* match = Match::Instance(); match && match->ThePlayer)
            situation +=
                " hole " + std::to_string(match->ThePlayer->HoleCounter) + " shots " + std::to_string(match->ThePlayer->ShotsCount());
        return situation;
    }

    /// Nothing that covers it gets the tap.
    static bool IsWithinReach(SceneObject& object) {
        const SceneObject* touched = Pointer::ObjectAt(Middle(object));
        return touched && (touched->IsChildOf(object) || object.IsChildOf(*touched));
    }
    void CollectTouchable(SceneObject& object, std::vector<SceneObject*>& found) const {
        if (!object.IsActive()) return;
        if (const Pressable* pressable = object.Get<Pressable>(); pressable && pressable->CanBeUsed() && IsWithinReach(object))
            found.push_back(&object);
        for (SceneObject* child : object.Children()) CollectTouchable(*child, found);
    }
    static Vector2 Middle(SceneObject& object) {
        const RectPlace& place = RectPlace::Of(object);
        return place.ToScreen(place.Area().Center());
    }

    // What a player does
    void TapSomething() {
        std::vector<SceneObject*> touchable;
        for (const auto& scene : journey.TheWorld().Scenes())
            for (SceneObject* root : scene->Roots()) CollectTouchable(*root, touchable);
        if (touchable.empty()) return TapAnywhere();
        SceneObject& chosen = *touchable[static_cast<size_t>(Any(static_cast<int>(touchable.size())))];
        Write("tap " + chosen.name);
        Input::Tap(Middle(chosen));
    }
    void TapAnywhere() {
        const Vector2 place = AnyPlace();
        Write("tap at " + std::to_string(place.x) + ", " + std::to_string(place.y));
        Input::Tap(place);
    }
    void Drag() {
        const Vector2 from = AnyPlace(), to = AnyPlace();
        Write("drag");
        Input::FeedTouch(TouchPhase::Began, from);
        for (int step = 1; step <= 5; step++) {
            journey.Pass(0.02);
            Input::FeedTouch(TouchPhase::Moved, Vector2::Lerp(from, to, static_cast<float>(step) / 5));
        }
        if (Any(5) == 0) Leave();  // with a finger on the screen
        Input::FeedTouch(TouchPhase::Ended, to);
    }
    void PressBack() {
        Write("back");
        Input::Press(Key::Back);
    }
    static bool IsPlaying() {
        const GameStatus* game = GameStatus::Instance();
        return game && (game->IsPlaying() || game->CurrentGameState() == GameStateTypes::PlayingTutorial);
    }
    static bool MayAim() {
        return IsPlaying() && InputsManager::Instance()->IsInputEnable() && UIManager::Instance->Popups().GetAllActiveObjects().empty();
    }
    void PlayGolf() {
        Write("golf");
        const double end = RealTime::Now() + Between(1, 20);
        golfer.PlayUntil([&] { return RealTime::Now() > end || HasFailure() || !IsPlaying(); }, 21);
    }
    /// Most taps lead nowhere; these lead to the next match or box.
    void TapWhatLeadsOn() {
        const char* ways[]{"btRetry",     "btClassic",   "btRush",     "TierLogo",          "UIBoxItem",   "btUnlock",  "btOpenNow",
                           "BtPlayAgain", "btLuckyShot", "btMissions", "btnClaimAvailable", "btnSkip",     "claimRoot", "BtBack",
                           "Friends",     "inboxTab",    "btPlayNow",  "btAccept",          "btChallenge", "Shop",      "btBuy",
                           "imgBtn",      "buyButton",   "collectBtn", "btGetNewMission"};
        for (const char* way : ways)
            if (SceneObject* found = journey.Find(way); found && IsWithinReach(*found) && Any(2)) {
                Write("tap " + found->name + ", which leads on");
                return Input::Tap(Middle(*found));
            }
        TapSomething();
    }
    void Leave() {
        const double seconds = Any(4) ? Between(0.1, 10) : Between(20, 90);
        Write("leave for " + std::to_string(seconds));
        journey.Leave(seconds);
        lastChange += seconds;
    }
    void LoseLink() {
        if (MessagesUntilLinkBreaks() > 0) return LoseServer();  // the link breaks by itself
        Write("the link breaks");
        journey.Server().Run([&] {
            journey.Server().CutAfter = [isCut = false](Fault::Direction, const golf::req&) mutable { return !std::exchange(isCut, true); };
        });
    }
    void LoseServer() {
        Write("the server goes");
        journey.StopServer();
        Wait(Between(0.1, 20));
        journey.StartServer();
        SeedServer();
        LetLinkBreak();
        Write("the server is back");
    }
    void StartAgain() {
        Write("start again");
        journey.EndGame();
        journey.StartGame();
        lastChange = RealTime::Now();
    }
    void Wait(double seconds) {
        journey.Play([&] { return HasFailure() || journey.TheWorld().IsQuitting(); }, seconds);
    }

    void DoAnything() {
        const int what = Any(100);
        if (what < 50 && MayAim())
            PlayGolf();
        else if (what < 25)
            TapWhatLeadsOn();
        else if (what < 50)
            TapSomething();
        else if (what < 60)
            TapAnywhere();
        else if (what < 66)
            Drag();
        else if (what < 80)
            PressBack();
        else if (what < 90)
            TapSomething();
        else if (what < 94)
            Leave();
        else if (what < 97)
            LoseLink();
        else if (what < 98)
            LoseServer();
        else if (what < 99)
            StartAgain();
        Wait(Any(5) ? Between(0.02, 2) : Between(2, 15));
        if (journey.TheWorld().IsQuitting()) StartAgain();
        ExpectWayOn();
    }
    void ExpectWayOn() {
        const std::string now = Situation();
        if (std::exchange(situation, now) != now) lastChange = RealTime::Now();
        ASSERT_LT(RealTime::Now() - lastChange, patience) << "nothing leads on from " << now;
    }

    static bool IsHome() {
        const GameStatus* game = GameStatus::Instance();
        return UIManager::Instance && UIManager::Instance->FindShown("UIMain") && game && game->SessionStateArrived &&
               game->UserInfoArrived && GolfNetworkManager::Instance()->IsConnected();
    }
    /// What somebody does who wants to go home and doesn't know the way.
    void GoHome() {
        Write("home!");
        const double end = RealTime::Now() + 500;
        const auto isQuiet = [] { return IsHome() && UIManager::Instance->Popups().GetAllActiveObjects().empty(); };
        for (Wait(5); !isQuiet() && !HasFailure();) {
            ASSERT_LT(RealTime::Now(), end) << "no way home from " << Situation();
            if (MayAim() && Any(2))
                PlayGolf();  // a lucky shot that was begun must be played
            else if (Any(2))
                PressBack();
            else
                TapSomething();
            Wait(1.5);
            if (journey.TheWorld().IsQuitting()) StartAgain();
            if (isQuiet()) Wait(5);  // prizes come now
        }
    }
    static std::string Possessions() {
        const PlayerData& player = *PlayerData::Instance();
        return std::to_string(player.CurrenciesData->SoftCurrency) + " coins, " + std::to_string(player.CurrenciesData->HardCurrency) +
               " gems, level " + std::to_string(player.ActivityDetails->Level()) + ", " + std::to_string(player.ActivityDetails->Xp) +
               " xp";
    }

    std::mt19937 chance;
    Journey journey;
    Golfer golfer{journey};
    std::vector<std::string> diary;
    std::string situation;
    double lastChange = 0;
};

TEST_P(WanderingJourney, AlwaysGoesOn) {
    journey.StartGame();
    ASSERT_TRUE(journey.Until([] { return IsHome() || IsPlaying(); }));
    if (GetParam() % 3 == 1) BecomeRich();
    if (GetParam() % 3 == 2) MeetFriends();
    if (HasFailure()) return;
    lastChange = RealTime::Now();
    LetLinkBreak();
    for (int step = 0; step < Chosen().steps && !HasFailure(); step++) DoAnything();
    if (HasFailure()) return;
    journey.Server().Run([&] { journey.Server().CutAfter = {}; });
    GoHome();
    if (HasFailure()) return;
    const std::string shown = Possessions();
    journey.ExpectWhatTheServerKnows();
    StartAgain();
    ASSERT_TRUE(journey.Until([] {
        // Who refused ads on the way is asked again now and then
        if (UIManager::Instance && UIManager::Instance->FindShown("UIPrivacyPolicyPopup")) UIManager::Instance->HandleBackButton();
        return IsHome();
    }));
    EXPECT_EQ(shown, Possessions());
}

INSTANTIATE_TEST_SUITE_P(Seeds, WanderingJourney, testing::Range(Chosen().first, Chosen().first + Chosen().count));

}  // namespace
