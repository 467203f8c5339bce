/*
 * Checks how the packs of a course travel from a local server into the running game: which names
 * belong to a land and its holes, how they are downloaded and loaded, when they come unasked, how
 * changed ones replace them and what a waiting caller hears on failure. The fixture sets up
 * configuration, server and game state, while the two download managers appear only in Begin, so a
 * test can still choose the network first. Most checks then go through CourseContent, which
 * answers for lands and shots together, and time passes only while the world is run.
 */
#include <gmock/gmock.h>

#include <filesystem>

#include "GameOfTest.h"
#include "config/BuiltInConfiguration.h"
#include "config/ConfigurationManager.h"
#include "config/build/BuildConfigurationHandling.h"
#include "config/build/ServerData.h"
#include "content/CourseContent.h"
#include "content/courses/EnvAndHolesDownloadManager.h"
#include "content/courses/MonkeyDatabasesDownloadManager.h"
#include "content/packs/ChangedPack.h"
#include "content/packs/PackWorld.h"
#include "content/packs/ZOAssetBundlesOperator.h"
#include "engine/data/Log.h"
#include "engine/device/Device.h"
#include "engine/objects/Layout.h"
#include "engine/storage/GameFiles.h"

namespace {

constexpr int forest = 1, desert = 2, snow = 3, oasis = 2001, canyon = 2003, luckyShot = 5002;
constexpr const char* packsFolder = ASSETS "/../packs/served";

/// A game in its menus, and the server with the packs that the build has made.
class CoursePacks : public Corvalen::ZOAssetBundles::PackWorld {
protected:
    // The server's address goes into the build configuration before any manager exists, and the
    // built-in sheets follow once there is a configuration manager to take them. The game starts
    // in the tutorial with its session already there, a state in which no pack is declared by
    // itself, so tests see only the downloads they ask for.
    CoursePacks() {
        Files::SetGameFolder(ASSETS);
        BuildConfigurationHandling::SetupConfigs({});
        BuildConfigurationHandling::AssetBundlePathData->SetCustomData(server.Url());
        server.PublishPacks(packsFolder);
        SceneObject::Create("configuration").Add<ConfigurationManager>();
        UseBuiltInConfiguration();
        game = &SceneObject::Create("game").Add<GameOfTest>();
        game->state = GameStateTypes::PlayingTutorial;
        game->SessionStateArrived = true;
    }
    ~CoursePacks() override {
        Device::Reset();
        Layout::ForgetAll();
    }

    // Adds the pack operator before the two managers that use packs, then waits until the course
    // content is initialised. It is a step of its own because the assertion leaves only this
    // function and because one test sets the network beforehand.
    void Begin() {
        SceneObject::Create("packs").Add<Corvalen::ZOAssetBundles::ZOAssetBundlesOperator>();
        lands = &SceneObject::Create("lands").Add<EnvAndHolesDownloadManager>();
        lands->identifierName = "tiers_holes";
        shots = &SceneObject::Create("shots").Add<MonkeyDatabasesDownloadManager>();
        shots->identifierName = "monkey_databases";
        ASSERT_TRUE(RunUntil(CourseContent::IsInitialized));
    }
    static bool IsOasisThere() { return CourseContent::AreLoaded(desert, {oasis}); }

    LogCapture log;
    Ref<GameOfTest> game;
    Ref<EnvAndHolesDownloadManager> lands;
    Ref<MonkeyDatabasesDownloadManager> shots;
};

}  // namespace

TEST_F(CoursePacks, AreThoseThatDidNotComeWithTheGame) {
    Begin();
    using testing::ElementsAre;
    using testing::IsEmpty;
    // The forest has no packs to fetch, and neither has the unknown land 99. Both give an empty
    // list and not an error.
    EXPECT_THAT(lands->GetBundleNames(forest), IsEmpty());
    EXPECT_THAT(shots->GetBundleNames(forest), IsEmpty());
    EXPECT_THAT(lands->GetBundleNames(99), IsEmpty());
    // The land's own pack comes first, and the holes follow in a fixed order and not in the order
    // asked: canyon was named before oasis, yet oasis precedes it. Hole 1001 adds no name.
    EXPECT_THAT(lands->GetBundleNames(desert, {canyon, oasis, 1001}),
                ElementsAre("desert/desert", "desert/desert_oasis", "desert/desert_canyon"));
    EXPECT_THAT(lands->GetBundleNames(desert, {1001}), ElementsAre("desert/desert"));
    // For the shots only the oasis gives a name. The land itself and the lucky shot add none.
    EXPECT_THAT(shots->GetBundleNames(desert, {oasis, luckyShot}), ElementsAre("desert/desert_oasis_mdb"));

    // A land without packs counts as loaded with progress 1, though nothing was ever fetched for
    // it.
    EXPECT_TRUE(CourseContent::AreLoaded(forest));
    EXPECT_EQ(CourseContent::LoadProgress(forest), 1);
    EXPECT_FALSE(CourseContent::AreDownloaded(desert, {oasis}));
    EXPECT_EQ(CourseContent::DownloadProgress(desert, {oasis}), 0);
    // Every name that the managers can ask for must exist among the built packs, or a player would
    // wait for a file that the server lacks.
    for (const int land : {desert, snow})
        for (const auto& [packs, names] :
             {std::pair<CoursePacksManager*, std::vector<std::string>>{lands.Get(), lands->GetBundleNames(land)},
              {shots.Get(), shots->GetBundleNames(land)}})
            for (const std::string& name : names)
                EXPECT_TRUE(std::filesystem::exists(std::string(packsFolder) + "/" + packs->Category() + "/" + name)) << name;
}

TEST_F(CoursePacks, BecomePartOfTheGameWhileTheyAreWanted) {
    Begin();
    CourseContent::StartDownload(desert, {oasis}, true, true);
    ASSERT_TRUE(RunUntil(IsOasisThere));
    EXPECT_EQ(CourseContent::LoadProgress(desert, {oasis}), 1);
    for (const char* scene : {"desert", "desert_oasis"}) EXPECT_TRUE(Layout::Load(scene)) << scene;
    EXPECT_TRUE(GameFiles::Exists("courses/desert_oasis.mesh"));

    // Releasing takes the files and scenes out of the game but leaves the downloaded packs on the
    // device.
    CourseContent::Release(desert);
    EXPECT_FALSE(GameFiles::Exists("courses/desert_oasis.mesh"));
    EXPECT_FALSE(Layout::Load("desert_oasis"));
    EXPECT_TRUE(CourseContent::AreDownloaded(desert, {oasis}));

    // With the server busy for every path, the second load can succeed only from what the device
    // kept.
    server.Answer("", FileAnswer::Busy);
    CourseContent::StartDownload(desert, {oasis}, true, true);
    EXPECT_TRUE(RunUntil(IsOasisThere)) << "it is on this device";
}

/// By the rule of each land, and never beside a first match.
TEST_F(CoursePacks, ComeByThemselvesInTheMenus) {
    struct Case {
        Reachability network;
        bool isFetched;
    };
    // The first round creates the managers. The second already has them, so it raises the
    // configuration event again to have them look at the new network.
    for (const auto& [network, isFetched] : {Case{Reachability::CarrierNetwork, false}, {Reachability::LocalNetwork, true}}) {
        SCOPED_TRACE(isFetched);
        Device::PretendNetwork(network);
        game->state = GameStateTypes::PlayingTutorial;
        if (!lands)
            Begin();
        else
            ConfigurationManager::Instance()->ConfigurationFileProcessed.Raise();
        world.RunFor(1);
        // A second in the tutorial must declare nothing, on either network. Only the change to the
        // menu below may do that, and only on the local network, where all packs of the desert are
        // declared.
        EXPECT_THAT(lands->GetDeclaredBundles(), testing::IsEmpty());
        game->state = GameStateTypes::Menu;
        world.RunFor(1);
        EXPECT_EQ(lands->GetDeclaredBundles().size(), isFetched ? lands->GetBundleNames(desert).size() : 0);
    }
    EXPECT_TRUE(RunUntil([this] { return lands->AreAssetBundlesDownloaded(desert); }));
    // The snow hole is still not downloaded once the desert is complete, so the lands follow
    // different rules.
    EXPECT_FALSE(lands->AreAssetBundlesDownloaded(snow, {3001}));
}

TEST_F(CoursePacks, AreReplacedWhenTheServerHasOthers) {
    Begin();
    CourseContent::StartDownload(desert, {oasis}, true, true);
    ASSERT_TRUE(RunUntil(IsOasisThere));
    PublishChanged(server, packsFolder, lands->Category(), "desert/desert_oasis", "courses/desert_oasis.xml",
                   "<scene><object name=\"New\"/></scene>");

    // Of these entries only 2, the desert, is a land to act on. The unknown number, the word and
    // the negative one must do no harm to the rest.
    lands->OnBundlesChangedForEnvs("99,desert,-1,2");
    EXPECT_TRUE(CourseContent::AreBundlesChanged());
    // Taking in the change is tried on each check until the flag clears, since one call need not
    // be enough.
    const auto isTakenIn = [] {
        if (CourseContent::AreBundlesChanged()) CourseContent::OnBundlesChanged();
        return !CourseContent::AreBundlesChanged();
    };
    ASSERT_TRUE(RunUntil(isTakenIn));
    EXPECT_TRUE(RunUntil([] { return CourseContent::AreDownloaded(desert, {oasis}); })) << "what was here comes by itself";
    CourseContent::StartDownload(desert, {oasis}, true, true);
    ASSERT_TRUE(RunUntil(IsOasisThere));
    ASSERT_TRUE(Layout::Load("desert_oasis"));
    EXPECT_TRUE(Layout::Load("desert_oasis")->FindDeep("New"));
}

TEST_F(CoursePacks, TellWhoWaitsThatTheyCannotCome) {
    Begin();
    // Being static, the list is reachable from lambdas that capture nothing. It is cleared because
    // it outlives a single run of the test.
    static std::vector<std::string> failed;
    failed.clear();
    CourseContent::OnDownloadFailed.Do(lands.Get(), [](const std::string& bundle) { failed.push_back(bundle); });
    server.Answer("/desert_oasis", FileAnswer::Missing);
    CourseContent::StartDownload(desert, {oasis}, true, true);
    ASSERT_TRUE(RunUntil([] { return !failed.empty(); }, 0.1));
    EXPECT_THAT(failed, testing::ElementsAre("desert/desert_oasis"));

    // A failure isn't final: asking again after the server recovers brings the same pack.
    server.AnswerRight();
    CourseContent::StartDownload(desert, {oasis}, true, true);
    EXPECT_TRUE(RunUntil(IsOasisThere, 0.1));
}
