/*
 * Runs the configuration manager against a file server in a temporary folder and checks which
 * configuration ends up in use: the built-in one, the one saved by an earlier start or the one
 * that the server publishes. The fixture publishes version 95 with the unchanged assets; the tests
 * then alter what the server holds or how it answers, restart the manager and look at the stored
 * version and the free coins. Free coins are 500 in the assets and equal the version in sheets
 * from PublishVersion, so one number tells the sources apart. Loads move on while frames run, so
 * Finish has to follow whatever begins one.
 */
#include <gmock/gmock.h>

#include <chrono>
#include <random>
#include <thread>

#include "TestWorld.h"
#include "config/ConfigurationManager.h"
#include "config/RoomsAbove.h"
#include "config/build/BuildConfigurationHandling.h"
#include "config/build/ServerData.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/texts/LocalizationManager.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/FullDisk.h"
#include "engine/storage/Settings.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "engine/web/Http.h"
#include "server/files/FileServer.h"

namespace {

// Must be the same key that the manager writes, since the tests read the setting directly.
constexpr const char* storedVersion = "k_lstvrs_cnf";

class Configuration : public testing::Test {
protected:
    Configuration() : server(folder.Path() + "/server") {
        Files::SetGameFolder(ASSETS);
        BuildConfigurationHandling::SetupConfigs({});
        BuildConfigurationHandling::ConfigurationData->SetCustomData(server.Url() + "/");
        ServerData::SetCurrent({});
        server.Publish(95, ASSETS "/config");
        SceneObject::Create("texts").Add<LocalizationManager>();
    }
    // The current server is global state: without this reset, a test that chooses a local server
    // would pass its choice on to the next one.
    ~Configuration() override { ServerData::SetCurrent({}); }

    // The listener is attached after Add, so the event must not fire while the component is being
    // added. The count in loads carries on over restarts.
    ConfigurationManager& Start() {
        manager = &SceneObject::Create("configuration").Add<ConfigurationManager>();
        manager->ConfigurationFileProcessed.Do(manager.Get(), [this] { loads++; });
        return Finish();
    }
    /// Runs frames until the load has ended.
    ConfigurationManager& Finish() {
        // The deadline turns a load that never ends into a failed expectation instead of a hanging
        // test. The body runs at least once, and finished requests are delivered before the frame
        // so that this frame can already work with them.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        do {
            Http::DeliverFinished();
            world.RunFrame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        } while (!manager->DataReady && std::chrono::steady_clock::now() < end);
        EXPECT_TRUE(manager->DataReady);
        EXPECT_FALSE(ConfigurationManager::IsUploadingConfig);
        return *manager;
    }
    /// As after a restart of the game.
    ConfigurationManager& Restart() {
        // The old manager has to be gone before Start makes the next one. The player folder and
        // the settings stay as they are, which is what makes this a restart and not a first start.
        manager->Object().DestroyNow();
        return Start();
    }
    /// Publishes a version whose free coins tell it apart.
    void PublishVersion(int version) {
        // Publish comes first because it writes the unchanged sheets, which are then overwritten:
        // for version 120 the cell becomes {"_value": 120}. The asset has to contain the searched
        // text exactly, spaces included; otherwise find returns npos and replace throws
        // std::out_of_range.
        server.Publish(version, ASSETS "/config");
        std::string sheets = *Files::Read(ASSETS "/config/GameConfiguration.json");
        const std::string before = R"("freeCoinsBonus": {"_value": 500})";
        sheets.replace(sheets.find(before), before.size(), R"("freeCoinsBonus": {"_value": )" + std::to_string(version) + "}");
        server.Write(std::to_string(version) + "/GameConfiguration.json", sheets);
    }
    int FreeCoins() const { return manager->GeneralConfigs->GetIntValue("freeCoinsBonus", 0); }
    // The fallback of -1 tells a version that was never stored from the 0 that is stored for a
    // local server.
    static int Stored() { return Settings::Player().GetInt(storedVersion, -1); }

    // The order of these members matters: the server is built from the folder's path, and as
    // members are destroyed in reverse, the folder outlives the server and the world.
    TemporaryPlayerFolder folder;
    FileServer server;
    TestWorld world;
    Ref<ConfigurationManager> manager;
    int loads = 0;
};

}  // namespace

TEST_F(Configuration, StartsWithoutAServer) {
    server.Answer("", FileAnswer::Missing);
    const ConfigurationManager& configuration = Start();
    EXPECT_EQ(Stored(), 95);
    EXPECT_EQ(FreeCoins(), 500);
    // The built-in files are expected in the player's folder too, not just in memory.
    EXPECT_TRUE(Files::Exists(folder.Path() + "/GameConfiguration.json"));
    EXPECT_EQ(configuration.TiersConfigs->GetTierConfig(1)->GetTierName(), "Willow Meadow");
    EXPECT_EQ(loads, 1);
}

TEST_F(Configuration, DownloadsANewVersionOnce) {
    PublishVersion(120);
    Start();
    EXPECT_EQ(Stored(), 120);
    EXPECT_EQ(FreeCoins(), 120);

    // Drops the requests of the first start, so that the list below holds those of the restart
    // alone. An unchanged version costs one request, for the version number.
    server.ForgetRequests();
    Restart();
    EXPECT_EQ(server.Requests(), std::vector<std::string>{"/latest.txt"});
    EXPECT_EQ(FreeCoins(), 120);

    // One lost file makes the whole version incomplete: the sheets are requested again although
    // the translations are what is gone.
    Files::Delete(folder.Path() + "/translations.xml");
    Restart();
    EXPECT_THAT(server.Requests(), testing::Contains("/120/GameConfiguration.json"));

    // Without the server the files keep their version, so that the next start with it downloads nothing.
    server.Answer("latest.txt", FileAnswer::Missing);
    Restart();
    EXPECT_EQ(Stored(), 120);
    EXPECT_EQ(FreeCoins(), 120);
}

// Goes through six rounds, three faults for each of two files. A single bad file has to keep the
// whole of version 121 out, and the stored version has to stay at 95, because that difference
// makes the next start download again.
TEST_F(Configuration, NeverTakesHalfAVersion) {
    for (FileAnswer fault : {FileAnswer::Missing, FileAnswer::CutOff, FileAnswer::Wrong})
        for (const char* file : {"translations.xml", "GameConfiguration.json"}) {
            PublishVersion(121);
            server.Answer(file, fault);
            if (manager)
                Restart();
            else
                Start();
            EXPECT_EQ(Stored(), 95) << file << " " << static_cast<int>(fault);
            EXPECT_EQ(FreeCoins(), 500) << file;
            // Takes the fault back, so that the next round has just its own and the restart after
            // the loops meets a server that answers properly.
            server.AnswerRight();
        }
    Restart();
    EXPECT_EQ(FreeCoins(), 121) << "the next start tries again";
}

// These downloads arrive complete and parse as JSON, but one needed sheet is an empty list. The
// fallback is the built-in configuration, even in the first round, where version 120 had been
// saved before.
TEST_F(Configuration, RefusesSheetsThatNobodyCanPlayWith) {
    PublishVersion(120);
    Start();
    const LogCapture quiet;
    for (const char* sheet : {"club", "holes", "newCoefficients"}) {
        // Publishing again in each round restores the sheet emptied in the round before, so that
        // one sheet at a time is empty.
        PublishVersion(121);
        Json document = *Json::Parse(*Files::Read(folder.Path() + "/server/121/GameConfiguration.json"));
        Json sheets = document["gameConfig"];
        sheets.Set(sheet, Json::List());
        document.Set("gameConfig", sheets);
        server.Write("121/GameConfiguration.json", document.Write());
        Restart();
        EXPECT_EQ(FreeCoins(), 500) << "the built-in ones, without " << sheet;
        EXPECT_EQ(Stored(), 95) << "the next start looks for better ones";
    }
}

TEST_F(Configuration, WaitsForASlowServerAndRepairsDamagedFiles) {
    PublishVersion(120);
    server.Answer("GameConfiguration.json", FileAnswer::Late);
    Start();
    EXPECT_EQ(FreeCoins(), 120);

    // Cuts the saved sheets off in the middle. Server and settings both say 120 and no file is
    // missing, so the saved files are chosen and the damage shows when they are read. That start
    // falls back to the built-in files and stores 95; the next one sees 120 against 95 and
    // downloads.
    Files::Write(folder.Path() + "/GameConfiguration.json", "{\"gameConfig\": ");
    Restart();
    EXPECT_EQ(Stored(), 95);
    EXPECT_EQ(FreeCoins(), 500);
    Restart();
    EXPECT_EQ(FreeCoins(), 120);
}

TEST_F(Configuration, IsSavedWholeOrNotAtAll) {
    Start();
    const auto saved = [&](const std::string& name) { return *Files::Read(folder.Path() + "/" + name); };
    const std::string values = saved("ValueMap.json"), sheets = saved("GameConfiguration.json");
    PublishVersion(120);
    // The added space makes this file differ from the saved one, so that a replacement would show
    // in the comparison below.
    server.Write("120/ValueMap.json", values + " ");
    {
        const LogCapture quiet;
        // There is room for the value map and 30,000 bytes more, but not for the whole set, so
        // saving has to fail part way.
        const FullDisk disk(values.size() + 30'000);
        Restart();
        EXPECT_EQ(FreeCoins(), 120) << "this run has it all the same";
        EXPECT_TRUE(manager->HasLastConfigDownloaded()) << "matches can be played";
    }
    EXPECT_EQ(Stored(), 95);
    EXPECT_EQ(saved("ValueMap.json"), values);
    EXPECT_EQ(saved("GameConfiguration.json"), sheets);

    // The game ended when everything was written, but not in its place.
    Files::Write(folder.Path() + "/GameConfiguration.json.new", *Files::Read(folder.Path() + "/server/120/GameConfiguration.json"));
    // This marker says that the .new files are complete and may be moved into place. With the
    // server not answering, 120 free coins can come from the .new file alone. The marker has to be
    // gone afterwards.
    Files::Write(folder.Path() + "/configuration.written", "");
    server.Answer("", FileAnswer::Missing);
    Restart();
    EXPECT_EQ(FreeCoins(), 120);
    EXPECT_FALSE(Files::Exists(folder.Path() + "/configuration.written"));
}

TEST_F(Configuration, LoadsWhatTheGameServerAnnounces) {
    struct Popup final : Tracked, IWaitingPopup {
        void Show(const std::string& text) override { message = text; }
        void Hide() override { message.clear(); }
        std::string message;
    } popup;
    Corvalen::Core::ServiceImplementationHolder<IWaitingPopup>::SetImplementation(&popup);
    PublishVersion(120);
    ConfigurationManager& configuration = Start();
    // Kept across the next load on purpose: game code may still hold such pointers, so a reload
    // must not destroy the older records.
    const TierConfig* tier = configuration.TiersConfigs->GetTierConfig(1);

    PublishVersion(121);
    // Version 121 is already on the server, yet announcing the loaded 120 starts nothing: the
    // announced number decides.
    configuration.OnSessionStateReceived(120);
    EXPECT_TRUE(configuration.DataReady);
    configuration.OnSessionStateReceived(121);
    EXPECT_FALSE(configuration.DataReady);
    configuration.CheckConfigurationFile();  // while it runs: another load follows
    Finish();
    EXPECT_EQ(FreeCoins(), 121);
    EXPECT_EQ(tier->GetFee(), 50) << "records of the older configuration can still be read";

    PublishVersion(122);
    // This announcement is just remembered, and the running configuration stays usable. The load
    // begins with the check below, which returns true and shows the popup until the load ends.
    configuration.OnConfigChanged(122);
    EXPECT_TRUE(configuration.DataReady);
    EXPECT_FALSE(configuration.HasLastConfigDownloaded());
    EXPECT_TRUE(configuration.CheckIfConfigHasChangedAndUpdateIfNeeded());
    EXPECT_EQ(popup.message, "Updating the course...");
    Finish();
    EXPECT_EQ(popup.message, "");
    EXPECT_EQ(FreeCoins(), 122);
    EXPECT_FALSE(configuration.CheckIfConfigHasChangedAndUpdateIfNeeded());

    PublishVersion(123);
    PublishVersion(124);
    // Publishing 124 made it the latest, so the number is set back for the load to fetch 123 while
    // 124 is announced.
    server.Write("latest.txt", "123");
    configuration.CheckConfigurationFile();
    configuration.OnConfigChanged(124);
    Finish();
    EXPECT_EQ(FreeCoins(), 123);
    server.Write("latest.txt", "124");
    EXPECT_TRUE(configuration.CheckIfConfigHasChangedAndUpdateIfNeeded()) << "what was announced during a load is loaded, too";
    Finish();
    EXPECT_EQ(FreeCoins(), 124);
}

// A local server naming 1000 gets the built-in files, and 0 is stored instead of 1000 or 95. The
// configuration still counts as the latest.
TEST_F(Configuration, OfOnesOwnServerIsTheBuiltInOne) {
    ServerData local;
    local.Category = ServerCategory::Local;
    ServerData::SetCurrent(local);
    server.Write("latest.txt", "1000");
    Start();
    EXPECT_EQ(FreeCoins(), 500);
    EXPECT_EQ(Stored(), 0);
    EXPECT_TRUE(manager->HasLastConfigDownloaded());
}

TEST_F(Configuration, ClearsContentPacksOfOlderClientsOnce) {
    struct Packs final : Tracked, IContentPackCache {
        // Failed attempts are counted as well, since the count goes up before the result is
        // returned.
        bool Clear() override { return calls++, works; }
        int calls = 0;
        bool works = false;
    } packs;
    Corvalen::Core::ServiceImplementationHolder<IContentPackCache>::SetImplementation(&packs);
    const auto start = [&] {
        SceneObject& object = SceneObject::Create("configuration");
        // The object stays inactive until ClearBundleVersion is set, so that the manager starts
        // with 9 already in place.
        object.SetActive(false);
        manager = &object.Add<ConfigurationManager>();
        manager->ClearBundleVersion = 9;
        object.SetActive(true);
        Finish();
        object.DestroyNow();
    };
    Settings::Player().SetInt("k_lstclt_cnf", 8);
    // Clear fails each time, so the first four starts try and the last two no longer do.
    for (int i = 0; i < 6; i++) start();
    EXPECT_EQ(packs.calls, 4) << "it gives up after some attempts";
    packs.works = true;
    // Setting 8 again makes the clearing due once more. The first start succeeds and raises the
    // count to 5; the second has nothing left to clear.
    Settings::Player().SetInt("k_lstclt_cnf", 8);
    for (int i = 0; i < 2; i++) start();
    EXPECT_EQ(packs.calls, 5);
}

TEST_F(Configuration, SurvivesAnyDamage) {
    // Damaged files come in every way: as the newest version, as its files, as what was saved.
    const LogCapture quiet;
    // The fixed seed lets a failing round be repeated with the same build.
    std::mt19937 chance(7);
    // Gives 0 to end - 1, so end must be at least 1: with 0 the subtraction would wrap round to
    // the largest size_t.
    const auto upTo = [&](size_t end) { return std::uniform_int_distribution<size_t>(0, end - 1)(chance); };
    const std::vector<std::string> names = {"GameConfiguration.json", "translations.xml", "ValueMap.json", "TreatABTestConfiguration.xml"};
    const std::vector<std::string> scraps = {"",
                                             "\"",
                                             "{",
                                             "]",
                                             "<",
                                             ">",
                                             "null",
                                             "-1",
                                             "99999999999999999999",
                                             "[[[[",
                                             "<![CDATA[",
                                             "\"_value\": {}",
                                             std::string(1, '\0'),
                                             "\xff\xfe"};
    // Makes one to eight changes, each putting a scrap in place of up to 39 characters or, about
    // one time in eight, of nearly any length. It stops once the text is empty, as upTo needs
    // something to choose from.
    const auto damaged = [&](std::string text) {
        for (size_t changes = 1 + upTo(8); changes > 0 && !text.empty(); changes--) {
            const size_t place = upTo(text.size());
            text.replace(place, upTo(chance() % 8 == 0 ? text.size() : 40), scraps[upTo(scraps.size())]);
        }
        return text;
    };
    std::map<std::string, std::string> whole;
    for (const std::string& name : names) whole[name] = *Files::Read(ASSETS "/config/" + name);

    Start();
    for (int round = 0; round < 60; round++) {
        const int version = 200 + round;
        server.Publish(version, ASSETS "/config");
        // Two rounds in three pick from the sheets and translations, the others from all four
        // files. Odd rounds damage the server's new version, even ones the saved file, starting
        // from the whole text each time.
        const std::string& name = names[upTo(round % 3 ? 2 : names.size())];
        if (round % 2)
            server.Write(std::to_string(version) + "/" + name, damaged(whole[name]));
        else
            Files::Write(folder.Path() + "/" + name, damaged(whole[name]));
        if (round % 5 == 0) server.Write("latest.txt", damaged(std::to_string(version)));
        manager->CheckConfigurationFile();
        Finish();
        ASSERT_FALSE(LocalizationManager::GetLocaleString("menu_play").empty());
        // The prizes themselves don't matter; reading them must work with whatever tiers came out
        // of the load.
        for (const TierConfig& tier : manager->TiersConfigs->TiersConfigByID) tier.GetPrize(0);
    }
    // Version 1000 lies above the 200 to 259 of the rounds and is whole, so a load after all that
    // damage must end with the usual 500.
    server.Publish(1000, ASSETS "/config");
    manager->CheckConfigurationFile();
    Finish();
    EXPECT_EQ(FreeCoins(), 500);
}
