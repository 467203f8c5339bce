/*
 * Checks the older pack loader and the download manager that works on top of it. The fixture
 * publishes five small packs under one manifest, two of them sharing a dependency and two being
 * variants of the same name. The first test drives the loader directly, from manifest to loading,
 * unloading, variants and offline use. The second declares packs to the manager and follows its
 * queue through a listener that writes down each event in order.
 */
#include <gmock/gmock.h>

#include "content/older/AssetBundleDownloadsManager.h"
#include "content/packs/PackWorld.h"
#include "engine/data/Log.h"
#include "engine/device/Device.h"
#include "engine/storage/Settings.h"

using AssetBundles::AssetBundleManager;
using Corvalen::ZOAssetBundles::Pack;
using testing::ElementsAre;

namespace {

class OlderPacks : public Corvalen::ZOAssetBundles::PackWorld {
protected:
    // Both a_1 and b depend on shared, which shows when a dependency may go. The names trees.hd
    // and trees.sd differ only in their variant and hold differently named assets, so the asset
    // found tells which variant was opened.
    OlderPacks() : loader(*AssetBundleManager::GetOrCreate(true)) {
        Publish({{"a_1", "A", {"shared"}},
                 Looks("b", "B", {"shared"}),
                 {"shared", "S"},
                 Looks("trees.hd", "fine"),
                 Looks("trees.sd", "coarse")},
                "old");
        loader.BaseDownloadingURL = server.Url() + "/";
        Device::PretendNetwork(Reachability::LocalNetwork);
    }
    ~OlderPacks() override { Device::Reset(); }
    // Makes a pack whose file is a list with one named AssetsData, so that loading by type and
    // name has something to find.
    static Made Looks(const std::string& pack, const std::string& asset, const std::vector<std::string>& dependencies = {}) {
        return {pack, "<assets><AssetsData name=\"" + asset + "\"/></assets>", dependencies, "looks.xml"};
    }

    AssetBundleManager& loader;
};

// Puts all events into one list of words, so that a single comparison checks both what was told
// and in which order.
struct Listener : Tracked, AssetBundleDownloadsManager::IListener {
    void OnPackageDownloadEnded(const std::string& pack, const std::string& error) override {
        heard.push_back(error.empty() ? "got " + pack : "no " + pack);
    }
    void OnPackageLoadInRAMEnded(const std::string& pack) override { heard.push_back("has " + pack); }
    void OnCurrentRequestsCompleted(bool isAnyNew) override { heard.push_back(isAnyNew ? "new" : "nothing new"); }
    std::vector<std::string> heard;
};

}  // namespace

TEST_F(OlderPacks, OpenWithWhatTheyNeed) {
    loader.CacheManifestsLocally = true;
    const AssetBundleManager::Operation manifest = loader.Initialize("old");
    ASSERT_TRUE(RunUntil([&] { return manifest->done; }));
    ASSERT_TRUE(loader.IsInitialized("old"));

    loader.LoadAssetBundle("old", "a_1");
    loader.LoadAssetBundle("old", "b");
    ASSERT_TRUE(RunUntil([&] { return loader.GetLoadedAssetBundle("old", "a_1") && loader.GetLoadedAssetBundle("old", "b"); }));
    // The dependency stays while one loaded pack still needs it: unloading a_1 leaves shared in
    // place for b, and unloading b lets it go.
    loader.UnloadAssetBundle("old", "a_1");
    EXPECT_FALSE(loader.GetLoadedAssetBundle("old", "a_1"));
    EXPECT_TRUE(loader.GetLoadedAssetBundle("old", "shared")) << "the other one needs it";
    loader.UnloadAssetBundle("old", "b");
    EXPECT_FALSE(loader.GetLoadedAssetBundle("old", "shared"));

    // With sd active, the plain name trees leads to trees.sd. It holds coarse, while fine exists
    // only in trees.hd, so that request ends with a null asset and not with silence. The answers
    // may come in either order.
    loader.ActiveVariants = {"sd"};
    std::vector<std::string> trees;
    for (const char* name : {"coarse", "fine"})
        loader.LoadAssetAsync<AssetsData>("old", "trees", name, [&](AssetsData* found) { trees.push_back(found ? found->name : "none"); });
    ASSERT_TRUE(RunUntil([&] { return trees.size() == 2; }));
    EXPECT_THAT(trees, testing::UnorderedElementsAre("coarse", "none"));

    // What was fetched once is opened without the server, also by its manifest of an earlier run.
    loader.OnPause(true);
    const std::string known = Settings::Player().GetText("__bld");
    EXPECT_GT(std::stoi(known), 0);
    server.Answer("", FileAnswer::Missing);
    // The manifest is itself a bundle, named like its folder, hence the wait on "old" within
    // "old".
    ASSERT_TRUE(loader.InitializeOffline("old"));
    ASSERT_TRUE(RunUntil([&] { return !loader.IsAssetBundleDownloading("old", "old"); }));
    loader.LoadAssetBundle("old", "a_1");
    EXPECT_TRUE(RunUntil([&] { return loader.GetLoadedAssetBundle("old", "a_1") != nullptr; }));

    const LogCapture log;
    // This variant was never opened before, so it isn't on the device, and the server now has
    // nothing to give.
    loader.LoadAssetBundle("old", "trees.hd");
    std::string error;
    // The call is made for the error it writes. The comma then drops its result and lets the text
    // decide when to stop.
    ASSERT_TRUE(RunUntil([&] { return loader.GetLoadedAssetBundle("old", "trees.hd", &error), !error.empty(); }));
    EXPECT_THAT(error, testing::StartsWith("Failed downloading bundle trees.hd from "));
}

TEST_F(OlderPacks, ComeOneAfterAnother) {
    AssetBundleDownloadsManager& manager = SceneObject::Create("older packs").Add<AssetBundleDownloadsManager>();
    manager.manifestName = "old";
    manager.SynchDownloadedBundlesIdsWithServer = false;
    Listener listener;
    manager.Subscribe(&listener);
    // The name nobody was never published, so its request must fail without holding up the other
    // two.
    manager.DeclareBundles({"b", "a_1", "nobody"}, true);
    manager.SetRequestsPriority({"a_1"}, {}, false);
    EXPECT_EQ(manager.GetState(), AssetBundleDownloadsManager::DownloadManagerState::Paused);
    AssetBundleDownloadsManager::ResumeAssetBundles();
    const LogCapture log;
    ASSERT_TRUE(RunUntil([&] { return manager.GetIsRequestInRam("a_1") && manager.GetIsRequestInRam("b"); }, 0.1));
    // The urgent group is finished and reported as new before b is even fetched.
    EXPECT_THAT(listener.heard, ElementsAre("got a_1", "has a_1", "new", "got b", "has b")) << "what is urgent, and then the rest";
    EXPECT_EQ(manager.GetRequestLoadedAssets("b")->All<AssetsData>().size(), 1);
    ASSERT_TRUE(RunUntil([&] { return manager.GetState() == AssetBundleDownloadsManager::DownloadManagerState::Idle; }, 0.5));
    // The second "new" closes the round with b in it. Then nobody is tried again, fails again, and
    // the last round ends with nothing new.
    EXPECT_THAT(listener.heard, ElementsAre("got a_1", "has a_1", "new", "got b", "has b", "new", "nothing new"))
        << "before it tries again what failed, and at the end";

    // Leaving memory and leaving the device are separate steps: b goes from loaded to cached, and
    // only deleting its cache brings it to none. Each takes effect after some frames, hence the
    // waits.
    manager.SetRequestLoadInRam("b", false);
    EXPECT_TRUE(RunUntil([&] { return manager.GetRequestCurrentState("b") == AssetBundleDownloadsManager::State::Cached; }, 0.1));
    manager.DeleteRequestCache("b");
    EXPECT_TRUE(RunUntil([&] { return manager.GetRequestCurrentState("b") == AssetBundleDownloadsManager::State::None; }, 0.1));
    EXPECT_FALSE(loader.IsAssetBundleInCache("old", "b"));
    AssetBundleDownloadsManager::PauseAssetBundles();
}
