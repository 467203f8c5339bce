// Lands that don't come with the game: nobody waits for them who needn't, and who must sees how far they are.
#include "config/ConfigurationHandlers.h"
#include "config/handlers/HoleConfigHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "content/CourseContent.h"
#include "content/packs/ChangedPack.h"
#include "customization/clubs/ClubsManager.h"
#include "engine/canvas/RectPlace.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/storage/Files.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "matchview/matchmaking/Matchmaking.h"
#include "matchview/matchmaking/UIMatchmaking.h"
#include "net/GameStatus.h"
#include "protocol/Message.h"
#include "protocol/Settings.h"
#include "server/Profile.h"
#include "tiers/UITierItem.h"
#include "ui/screens/UIManager.h"

namespace {

constexpr int desert = 2, dunes = 3;  // a land, and the first tier there
constexpr int levelForDunes = 4;
constexpr const char* packsFolder = ASSETS "/../packs/served";
constexpr const char* coursesCategory = "Android_tiers_holes";

bool IsUp(const std::string& screen) {
    return UIManager::Instance && UIManager::Instance->FindShown(screen);
}
bool IsHome() {
    return IsUp("UIMain") && GameStatus::Instance()->SessionStateArrived && GameStatus::Instance()->UserInfoArrived;
}
bool IsIn(GameStateTypes state) {
    return GameStatus::Instance() && GameStatus::Instance()->CurrentGameState() == state;
}

/// Somebody who may play in the desert.
class LandsJourney : public testing::Test {
protected:
    void SignIn() {
        journey.StartGame();
        ASSERT_TRUE(journey.Until(IsHome));
        const std::string id = PlayerData::Instance()->Id();
        journey.Server().Run([&] {
            Client& client = *journey.Server().Find(id);
            client.player.state.user_level = levelForDunes;
            Profile::CountMatch(client.player, {});
            journey.Server().Save(client);
        });
        journey.EndGame();
    }
    void ComeHome() {
        journey.StartGame();
        ASSERT_TRUE(journey.Until(IsHome));
        journey.Pass(1);
    }
    void OpenTiers(int tier = dunes) {
        TierChoice::ForceToTierId = tier;
        journey.Tap("btClassic");
        ASSERT_TRUE(journey.Play([] { return IsUp("UITiersPage"); }, 5));
        journey.Pass(1);
    }
    void TapTier(int tier = dunes) {
        for (const UITierItem* card : journey.TheWorld().FindAll<UITierItem>()) {
            if (card->TierId() != tier) continue;
            const RectPlace& logo = RectPlace::Of(*card->Object().FindDeep("TierLogo"));
            Input::Tap(logo.ToScreen(logo.Area().Center()));
        }
        journey.Pass(0.1);
    }
    void Photograph(const std::string& name) { journey.TakePicture("lands_" + name); }

    Journey journey;
    Golfer golfer{journey};
};

}  // namespace

TEST(FirstLand, IsThereAtOnceWhateverTheFileServerDoes) {
    for (const FileAnswer answer : {FileAnswer::Busy, FileAnswer::Never}) {
        SCOPED_TRACE(static_cast<int>(answer));
        Journey journey(Game::Show::Nothing, Journey::Player::New);
        Golfer golfer(journey);
        for (const char* category : {coursesCategory, "Android_monkey_databases"}) journey.Files().Answer(category, answer);
        journey.StartGame();
        ASSERT_TRUE(journey.Until([] { return IsIn(GameStateTypes::PlayingTutorial); }));
        ASSERT_TRUE(golfer.PlayUntil([&] { return journey.Sees("tfTapToContinue"); }, 200));
        Input::Tap(Screen::Size() * 0.5f);
        ASSERT_TRUE(journey.Play([] { return GameStatus::Instance()->IsPlayingMatches(); }, 40));
        EXPECT_FALSE(CourseContent::IsInitialized());
        journey.Files().AnswerRight();
        EXPECT_TRUE(journey.Play(CourseContent::IsInitialized, 120)) << "it comes back later";
    }
}

TEST_F(LandsJourney, TheDesertComesInTheMenusAndMayChange) {
    SignIn();
    ComeHome();
    ASSERT_TRUE(journey.Until([] { return CourseContent::AreDownloaded(desert); }));
    OpenTiers();
    Photograph("tier");
    TapTier();
    ASSERT_TRUE(journey.Play([] { return IsUp("UIMatchmaking"); }, 5));
    ASSERT_TRUE(journey.Play([] { return IsIn(GameStateTypes::PlayingStandard); }, 40));
    EXPECT_EQ(Match::Instance()->EnvironmentId, desert);
    journey.Pass(4);
    Photograph("desert");
    ASSERT_TRUE(golfer.PlayUntil([] { return IsIn(GameStateTypes::Reward); }));
    ASSERT_TRUE(journey.Play([&] { return journey.Sees("BtBack"); }, 60));
    journey.Pass(1);

    // While the player looks at the reward, the server gets another desert.
    std::string scene = Files::Read(ASSETS "/../lands/scenes/desert.xml").value();
    scene.insert(scene.rfind("</scene>"), "<object name=\"Mirage\"/>");
    PublishChanged(journey.Files(), packsFolder, coursesCategory, "desert/desert", "scenes/desert.xml", scene);
    const std::string id = PlayerData::Instance()->Id();
    journey.Server().Run([&] {
        golf::req message = golf::Message<golf::req::bundle_changed>({.bundle_list = std::to_string(desert)});
        journey.Server().Find(id)->Send(message);
    });
    ASSERT_TRUE(journey.Play(CourseContent::AreBundlesChanged, 10));
    journey.Tap("BtBack");
    ASSERT_TRUE(journey.Play(IsHome, 10));
    ASSERT_TRUE(journey.Until([] { return !CourseContent::AreBundlesChanged() && CourseContent::AreDownloaded(desert); }));
    OpenTiers();
    TapTier();
    ASSERT_TRUE(journey.Play([] { return IsIn(GameStateTypes::PlayingStandard); }, 40));
    EXPECT_TRUE(journey.Sees("Mirage"));
}

TEST_F(LandsJourney, WhoWaitsInVainGetsAway) {
    SignIn();
    journey.Files().Answer(coursesCategory, FileAnswer::Busy);
    ComeHome();
    OpenTiers();
    TapTier();
    journey.Pass(1);
    EXPECT_FALSE(IsUp("UIMatchmaking"));
    EXPECT_TRUE(journey.Sees("downloadingRoot"));
    Photograph("tier_downloading");
    ASSERT_TRUE(journey.Play([&] { return journey.Sees("downloadingErrorRoot"); }, 60));
    Photograph("tier_failed");

    // A rematch doesn't ask for the course first.
    Match::Instance()->CurrentSelectedTierId = dunes;
    OnEnterGameQueue::Send(dunes);
    UIManager::Instance->Show<UIMatchmaking>();
    ASSERT_TRUE(journey.Play([] { return IsUp("UILoadingScreen"); }, 30));
    journey.Pass(1);
    Photograph("waiting");
    ASSERT_TRUE(journey.Play([] { return !IsUp("UILoadingScreen") && !IsUp("UIMatchmaking"); }, 60));
    journey.Pass(1);
    Photograph("gave_up");

    journey.Files().AnswerRight();
    ASSERT_TRUE(journey.Play([] { return CourseContent::IsInitialized(); }, 120));
}

/// Each land that comes late: packs that can't be had or are damaged cost nothing, and a second try leads into a whole match there.
class EveryLand : public LandsJourney, public testing::WithParamInterface<int> {};

TEST_P(EveryLand, IsPlayedAsSoonAsItsPacksAreSound) {
    SignIn();
    ComeHome();
    const int number = GetParam();
    const TierConfig* tier = ConfigurationHandlers::Current().TiersConfigs->TiersConfigByID.Find(number);
    if (!tier) GTEST_SKIP() << "not open yet";
    const int land = tier->Environment, level = tier->LevelLock, fee = tier->GetFee();
    const std::string name = ConfigurationHandlers::Current().HolesConfigs->GetEnvConfig(land)->SceneName;
    const std::string id = PlayerData::Instance()->Id();
    journey.EndGame();
    journey.LoseDownloads();
    const auto coinsOnServer = [&] {
        std::uint64_t coins = 0;
        journey.Server().Run([&] { coins = journey.Server().Find(id)->player.state.user_coins; });
        return coins;
    };
    journey.Server().Run([&] {
        Client& client = *journey.Server().Find(id);
        client.player.state.user_level = level;
        client.player.Give(Player::Coins, 10 * fee);
        journey.Server().Save(client);
    });
    for (const std::string& file : Files::List(std::string(packsFolder) + "/" + coursesCategory + "/" + name))
        if (!file.ends_with(".manifest")) journey.Files().Answer(name + "/" + file, land % 2 ? FileAnswer::Missing : FileAnswer::Altered);
    ComeHome();
    const std::uint64_t before = coinsOnServer();
    OpenTiers(number);
    TapTier(number);
    ASSERT_TRUE(journey.Play([&] { return journey.Sees("downloadingErrorRoot"); }, 120));
    EXPECT_FALSE(IsUp("UIMatchmaking"));
    Photograph("damaged_" + name);
    EXPECT_EQ(coinsOnServer(), before);
    EXPECT_EQ(PlayerData::Instance()->CurrenciesData->SoftCurrency, before);

    journey.Files().AnswerRight();
    for (int second = 0; second < 60 && !IsUp("UIMatchmaking"); second++) {
        if (!journey.Sees("downloadingRoot")) TapTier(number);  // it's offered to try again, or to play
        journey.Until([] { return IsUp("UIMatchmaking"); }, 1);
    }
    ASSERT_TRUE(journey.Play([] { return IsIn(GameStateTypes::PlayingStandard); }, 60));
    EXPECT_EQ(Match::Instance()->EnvironmentId, land);
    const auto isOfLand = [](int club) {
        return ClubsManager::Instance()->GetClub(club)->Terrain() == Match::Instance()->CurrentSelectedTerrainType;
    };
    EXPECT_TRUE(std::ranges::any_of(ClubsManager::Instance()->getEquippedClubs(), isOfLand));
    journey.Pass(4);
    Photograph("play_" + name);
    ASSERT_TRUE(golfer.PlayUntil([] { return IsIn(GameStateTypes::Reward); }));
    ASSERT_TRUE(journey.Play([&] { return journey.Sees("BtBack"); }, 60));
    journey.Pass(1);
    Photograph("reward_" + name);
    journey.Tap("BtBack");
    EXPECT_TRUE(journey.Until(IsHome));
}

INSTANTIATE_TEST_SUITE_P(Tiers, EveryLand, testing::Values(3, 5, 13, 15, 17));
