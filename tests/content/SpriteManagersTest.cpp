/*
 * Checks the managers that turn downloaded packs into pictures and data for badges, frames,
 * missions, seasons, tiers, starter kits and promotions. The fixture starts the server, the
 * sheets, the pack operator and the player, and each test adds just the managers it needs. Those
 * with a session then wait for it before they fetch, so a test can first set pauses or server
 * answers. Tests follow a pack through its stages, from declared to cached on the device to loaded
 * in memory, and also back again.
 */
#include <gmock/gmock.h>

#include "GameOfTest.h"
#include "config/BuiltInConfiguration.h"
#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/build/BuildConfigurationHandling.h"
#include "config/build/ServerData.h"
#include "config/handlers/GoalsConfigurationHandlers.h"
#include "config/handlers/SeasonConfigurationHandler.h"
#include "config/handlers/TierStarterKitsConfigurationHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "content/PackPictures.h"
#include "content/downloads/CustomizationDownloadManager.h"
#include "content/downloads/PromoDownloadsManager.h"
#include "content/downloads/SpriteManagers.h"
#include "content/packs/ChangedPack.h"
#include "content/packs/PackWorld.h"
#include "content/packs/ZOAssetBundlesOperator.h"
#include "engine/data/Log.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

/// The packs that the build has made, on a server; a player in the menus.
class SpriteManagers : public Corvalen::ZOAssetBundles::PackWorld {
protected:
    // The server's address and packs are set first, then the configuration, and the operator
    // before any sprite manager is added. The game is made without a session, so nothing is
    // fetched until a test says that it has arrived.
    SpriteManagers() {
        Files::SetGameFolder(ASSETS);
        BuildConfigurationHandling::SetupConfigs({});
        BuildConfigurationHandling::AssetBundlePathData->SetCustomData(server.Url());
        server.PublishPacks(ASSETS "/../packs/served");
        SceneObject::Create("configuration").Add<ConfigurationManager>();
        UseBuiltInConfiguration();
        SceneObject::Create("packs").Add<Corvalen::ZOAssetBundles::ZOAssetBundlesOperator>();
        SceneObject::Create("player").Add<PlayerData>();
        game = &SceneObject::Create("game").Add<GameOfTest>();
    }
    ~SpriteManagers() override { Assets::UnloadAll(); }

    // The category names the scene object and the manager alike. It is set after the component is
    // added but before the world runs on, so the first frame already finds it.
    template <typename T>
    T& Add(const char* category) {
        T& manager = SceneObject::Create(category).Add<T>();
        manager.identifierName = category;
        return manager;
    }

    Ref<GameStatus> game;
};

}  // namespace

TEST_F(SpriteManagers, HaveAPictureForEverythingThatTheSheetsName) {
    // With this pack held back, badge 10001 must still be missing when the frames are already
    // there, which shows that one slow pack doesn't block another manager.
    server.Answer("/badges_1", FileAnswer::Busy);
    auto& badges = Add<BadgesDownloadManager>("badges");
    auto& frames = Add<FramesDownloadManager>("frames");
    auto& missions = Add<MissionsDownloadManager>("missions");
    auto& seasons = Add<SeasonDownloadManager>("seasons");
    Add<TierFreeTicketsDownloadManager>("free_tickets");
    Add<TierImagesDownloadManager>("tier_images");
    world.RunFor(1);
    EXPECT_THAT(server.Requests(), Not(Contains(HasSubstr("frames_1")))) << "the start doesn't wait for pictures";

    game->SessionStateArrived = true;
    EXPECT_TRUE(RunUntil([&] { return frames.GetFramesBundleData("frame_16") != nullptr; }, 0.1));
    EXPECT_FALSE(badges.GetBadgeData(10001));
    server.AnswerRight();
    std::vector<int> told;
    // The listener is added while the badge pack is still outstanding, as it would otherwise miss
    // the event for 10001.
    badges.OnBundleLoadedInRam.Do(&badges, [&](int id, const BadgeData&) { told.push_back(id); });
    ASSERT_TRUE(RunUntil([&] { return badges.GetBadgeData(10001) && badges.GetBadgeData(10012); }, 0.1));
    EXPECT_THAT(told, Contains(10001));

    const ConfigurationHandlers& sheets = ConfigurationHandlers::Current();
    // Badges and frames are in memory by now and are checked directly. The other kinds may still
    // be on their way, so each of those lookups gets its own wait.
    for (const BadgeConfigData& badge : sheets.BadgesConfigs->Data) EXPECT_TRUE(badges.GetBadgeData(badge.ID)) << badge.ID;
    for (const GolfCollectionTierConfigData& tier : sheets.CollectionsConfigs->tiers)
        EXPECT_TRUE(frames.GetFramesBundleData(tier.Icon)) << tier.Icon;
    for (const GolfMissionConfigData& mission : sheets.MissionsConfigs->missions)
        EXPECT_TRUE(RunUntil([&] { return missions.GetMissionBundleData(mission.icon) != nullptr; }, 0.1)) << mission.icon;
    for (const SeasonConfigData& season : sheets.SeasonConfigs->GetSeasonsData()) {
        ASSERT_TRUE(RunUntil([&] { return seasons.GetData(season.Package) != nullptr; }, 0.1)) << season.Package;
        EXPECT_TRUE(seasons.GetData(season.Package)->MenuImg);
    }
    for (const TierConfig& tier : sheets.TiersConfigs->TiersConfigByID) {
        EXPECT_TRUE(RunUntil([&] { return PackPictures::FreeTicket(tier.FreeTicketId) != nullptr; }, 0.1)) << tier.FreeTicketId;
        // A tier without a package name has a free ticket but no logo or snapshot to look for.
        if (tier.PackageName.empty()) continue;
        EXPECT_TRUE(RunUntil([&] { return PackPictures::TierLogo(tier.PackageName) && PackPictures::TierSnap(tier.PackageName); }, 0.1));
    }
    EXPECT_EQ(PackPictures::FreeTicket(88017)->size, (Vector2{104, 64}));
    EXPECT_FALSE(PackPictures::FreeTicket(1));
}

TEST_F(SpriteManagers, TakeInWhatTheServerHasChanged) {
    auto& frames = Add<FramesDownloadManager>("frames");
    // The pause is set before the session arrives. The manager still becomes ready, but it must
    // not begin with frames_1 until the pause is lifted.
    frames.SetPause(true);
    game->SessionStateArrived = true;
    ASSERT_TRUE(RunUntil([&] { return frames.IsReady(); }, 0.1));
    world.RunFor(1);
    EXPECT_FALSE(frames.IsBundleDownloading("frames_1"));
    frames.SetPause(false);
    const auto isThere = [&] { return frames.GetFramesBundleData("frame_7") != nullptr; };
    ASSERT_TRUE(RunUntil(isThere, 0.1));

    // Only the picture frame_1 is altered, yet frame_7 is watched: both lie in the same pack, and
    // a pack is replaced as a whole.
    PublishChanged(server, ASSETS "/../packs/served", frames.Category(), "frames_1", "pictures/frame_1.png", "");
    ZOAssetBundlesControl::SynchRemoteAssetBundles(true, false);
    // The old data has to vanish before the new is awaited. Without this step the next wait would
    // be met at once by the old pack.
    ASSERT_TRUE(RunUntil([&] { return !isThere(); }, 0.1));
    EXPECT_TRUE(RunUntil(isThere, 0.1));
}

TEST_F(SpriteManagers, LetGoOfMissionsThatNobodyHas) {
    auto& missions = Add<MissionsDownloadManager>("missions");
    game->SessionStateArrived = true;
    const auto isThere = [&] { return missions.GetMissionBundleData("mission_podium") != nullptr; };
    ASSERT_TRUE(RunUntil(isThere, 0.1));
    // Data and sprites are gone as soon as this returns, while the pack itself leaves memory some
    // frames later, hence the wait below.
    missions.UnLoadAllBundles();
    EXPECT_FALSE(isThere());
    EXPECT_FALSE(Assets::Find<Sprite>("mission_podium"));
    EXPECT_TRUE(RunUntil([&] { return !missions.IsBundleInRam("missions_1"); }, 0.1));
    // Naming the pack as used is enough to load it again.
    missions.NotifyUseOfBundles({"missions_1"});
    EXPECT_TRUE(RunUntil(isThere, 0.1));
}

TEST_F(SpriteManagers, FetchStarterKitsOnlyWhenTheyAreOffered) {
    auto& kits = Add<TierStarterKitsDownloadManager>("starter_kits");
    game->SessionStateArrived = true;
    ASSERT_TRUE(RunUntil([&] { return kits.IsReady(); }, 0.1));
    // Downloadable means only as far as the device: the kit is cached, but its data stays null
    // until loading into memory is asked for.
    kits.SetRequestsAsDownloadable({"kit_dunes"});
    ASSERT_TRUE(RunUntil([&] { return kits.IsBundleInCache("kit_dunes"); }, 0.1));
    EXPECT_FALSE(kits.GetData("kit_dunes"));
    kits.SetRequestsLoadInRam({"kit_dunes"}, true);
    ASSERT_TRUE(RunUntil([&] { return kits.GetData("kit_dunes") != nullptr; }, 0.1));
    EXPECT_TRUE(kits.GetData("kit_dunes")->PopupImg);
    // Takes the data away at once but keeps the pack cached, so a later offer needs no new
    // download.
    kits.SetRequestsLoadInRam({"kit_dunes"}, false);
    EXPECT_FALSE(kits.GetData("kit_dunes"));
    EXPECT_THAT(kits.GetCachedBundles(), ElementsAre("kit_dunes"));
}

TEST_F(SpriteManagers, HandPromotionsToWhoeverWaits) {
    const LogCapture log;
    auto& promotions = Add<PromoDownloadsManager>("promotions");
    world.RunFrame();
    std::vector<std::string> answers;
    // Each answer is the asker's name and 1 if the pack had entries, else 0, so "a1" means that a
    // was handed a filled pack.
    const auto ask = [&](const char* who) {
        promotions.RequestDownload(
            "promo_welcome", [&answers, who](const auto& pack) { answers.push_back(who + std::to_string(!pack->Entries().empty())); });
    };
    // Both ask before the pack has come, and each must get an answer of its own.
    ask("a"), ask("b");
    ASSERT_TRUE(RunUntil([&] { return answers.size() == 2; }, 0.1));
    // The pack is loaded by now, so c is answered within the call. No frame runs between this and
    // the comparison.
    ask("c");
    EXPECT_THAT(answers, ElementsAre("a1", "b1", "c1"));
    EXPECT_TRUE(log.Contains("this shouldn't happen"));
    // Whoever asks for an unload is called back even for a pack that was never there, so nobody
    // waits in vain.
    for (const char* pack : {"promo_welcome", "nothing"}) {
        bool isGone = false;
        promotions.RequestUnload(pack, [&](bool) { isGone = true; });
        EXPECT_TRUE(RunUntil([&] { return isGone; }, 0.1)) << pack;
    }
    EXPECT_FALSE(promotions.IsBundleInRam("promo_welcome"));
}

TEST(CustomizationPacks, HaveNumbers) {
    // The number is what follows the last underscore, so a_3_4 gives 4. A name without an
    // underscore, with letters after it or with a sign gives -1: a_-2 isn't read as -2.
    for (auto [name, number] : {std::pair{"balls_12", 12}, {"trails", -1}, {"holes_new", -1}, {"", -1}, {"a_3_4", 4}, {"a_-2", -1}})
        EXPECT_EQ(CustomizationDownloadManager::ExtractPackageNumericId(name), number) << name;
}
