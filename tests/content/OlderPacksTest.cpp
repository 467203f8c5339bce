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
    OlderPacks() : loader(*AssetBundleManager::GetOrCreate(true)) {
        Publish({{"a_1", "A", {"shared"}}, {"b", "B", {"shared"}}, {"shared", "S"}, {"trees.hd", "fine"}, {"trees.sd", "coarse"}}, "old");
        loader.BaseDownloadingURL = server.Url() + "/";
        Device::PretendNetwork(Reachability::LocalNetwork);
    }
    ~OlderPacks() override { Device::Reset(); }

    AssetBundleManager& loader;
};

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
    loader.UnloadAssetBundle("old", "a_1");
    EXPECT_FALSE(loader.GetLoadedAssetBundle("old", "a_1"));
    EXPECT_TRUE(loader.GetLoadedAssetBundle("old", "shared")) << "the other one needs it";
    loader.UnloadAssetBundle("old", "b");
    EXPECT_FALSE(loader.GetLoadedAssetBundle("old", "shared"));

    loader.ActiveVariants = {"sd"};
    std::string trees;
    loader.LoadAssetAsync("old", "trees", "text.txt", [&](std::optional<std::string_view> bytes) { trees = bytes.value_or("none"); });
    ASSERT_TRUE(RunUntil([&] { return !trees.empty(); }));
    EXPECT_EQ(trees, "coarse");

    // What was fetched once is opened without the server, also by its manifest of an earlier run.
    loader.OnPause(true);
    const std::string known = Settings::Player().GetText("__bld");
    EXPECT_GT(std::stoi(known), 0);
    server.Answer("", FileAnswer::Missing);
    ASSERT_TRUE(loader.InitializeOffline("old"));
    ASSERT_TRUE(RunUntil([&] { return !loader.IsAssetBundleDownloading("old", "old"); }));
    loader.LoadAssetBundle("old", "a_1");
    EXPECT_TRUE(RunUntil([&] { return loader.GetLoadedAssetBundle("old", "a_1") != nullptr; }));

    const LogCapture log;
    loader.LoadAssetBundle("old", "trees.hd");
    std::string error;
    ASSERT_TRUE(RunUntil([&] { return loader.GetLoadedAssetBundle("old", "trees.hd", &error), !error.empty(); }));
    EXPECT_THAT(error, testing::StartsWith("Failed downloading bundle trees.hd from "));
}

TEST_F(OlderPacks, ComeOneAfterAnother) {
    AssetBundleDownloadsManager& manager = SceneObject::Create("older packs").Add<AssetBundleDownloadsManager>();
    manager.manifestName = "old";
    manager.SynchDownloadedBundlesIdsWithServer = false;
    Listener listener;
    manager.Subscribe(&listener);
    manager.DeclareBundles({"b", "a_1", "nobody"}, true);
    manager.SetRequestsPriority({"a_1"}, {}, false);
    EXPECT_EQ(manager.GetState(), AssetBundleDownloadsManager::DownloadManagerState::Paused);
    AssetBundleDownloadsManager::ResumeAssetBundles();
    const LogCapture log;
    ASSERT_TRUE(RunUntil([&] { return manager.GetIsRequestInRam("a_1") && manager.GetIsRequestInRam("b"); }, 0.1));
    EXPECT_THAT(listener.heard, ElementsAre("got a_1", "has a_1", "got b", "has b"));
    ASSERT_TRUE(RunUntil([&] { return manager.GetState() == AssetBundleDownloadsManager::DownloadManagerState::Idle; }, 0.5));
    EXPECT_EQ(listener.heard.back(), "new");

    manager.SetRequestLoadInRam("b", false);
    EXPECT_TRUE(RunUntil([&] { return manager.GetRequestCurrentState("b") == AssetBundleDownloadsManager::State::Cached; }, 0.1));
    manager.DeleteRequestCache("b");
    EXPECT_TRUE(RunUntil([&] { return manager.GetRequestCurrentState("b") == AssetBundleDownloadsManager::State::None; }, 0.1));
    EXPECT_FALSE(loader.IsAssetBundleInCache("old", "b"));
    AssetBundleDownloadsManager::PauseAssetBundles();
}
