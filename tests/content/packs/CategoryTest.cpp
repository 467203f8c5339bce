#include <gmock/gmock.h>

#include <random>

#include "content/packs/PackWorld.h"
#include "content/packs/ZOAssetBundlesOperator.h"
#include "content/packs/ZOAssetBundlesWorker.h"
#include "engine/data/Log.h"
#include "engine/device/Device.h"

using namespace Corvalen::ZOAssetBundles;
using testing::Contains;
using testing::ElementsAre;

namespace {

/// Bytes that are as many in a pack.
std::string Noise(size_t size) {
    std::mt19937 chance;
    std::string bytes(size, '\0');
    for (char& byte : bytes) byte = static_cast<char>(chance());
    return bytes;
}

struct Worker : ZOAssetBundlesWorker {
    ~Worker() override { Destroy(); }
    void OnNewBundleDownloadSucceeded(const std::string& bundle) override { events.push_back("got " + bundle); }
    void OnNewBundleDownloadFailed(const std::string& bundle) override { events.push_back("no " + bundle); }
    void OnBundleUnloadFromRam(const std::string& bundle) override { events.push_back("left " + bundle); }
    std::vector<std::string> events;
};

struct Requestor : Tracked, IBundleRequestor {
    void OnRequestedBundleLoaded(const std::string& bundle, const std::shared_ptr<const Pack>& pack) override {
        answers.push_back(bundle + ": " + std::string(pack->Entries().front().bytes));
    }
    void OnRequestedBundleLoadingFailed(const std::string& bundle) override { answers.push_back("no " + bundle); }
    std::vector<std::string> answers;
};

struct Listener : Tracked, IBundleCacheStateListener, ILoadSceneBundleListener, ILoadUnmanagedBundleListener, IUnloadBundleListener {
    void OnBundleDownloaded(const std::string& bundle) override { heard.push_back("got " + bundle); }
    void OnBundleDownloadFailed(const std::string& bundle) override { heard.push_back("no " + bundle); }
    void OnBundleCleared(const std::string& bundle) override { heard.push_back("cleared " + bundle); }
    void OnBundleClearFailed(const std::string& bundle) override { heard.push_back("still " + bundle); }
    void OnSceneBundleLoaded(const std::string& bundle, const std::vector<std::string>& scenes) override {
        heard.push_back(bundle + " has " + scenes.front());
    }
    void OnUnmanagedBundleLoaded(const std::string& bundle, const std::shared_ptr<const Pack>& pack) override {
        heard.push_back(bundle + " is " + std::string(pack->Entries().front().bytes));
    }
    void OnBundleUnloaded(const std::string& bundle) override { heard.push_back("left " + bundle); }
    std::vector<std::string> heard;
};

class Category : public PackWorld {
protected:
    Category() {
        packs = &SceneObject::Create("packs").Add<ZOAssetBundlesOperator>();
        Publish({{"a", "A"}, {"b", "B", {"shared"}}, {"shared", "S"}});
    }

    void Begin() {
        worker = std::make_unique<Worker>();
        worker->Initialize(server.Url() + "/land");
        worker->DeclareBundles({"a", "b"});
    }
    /// As after a restart of the game.
    void Restart() {
        packs->Object().DestroyNow();
        worker.reset();
        ZOAssetBundlesCaching::Forget();
        packs = &SceneObject::Create("packs").Add<ZOAssetBundlesOperator>();
        Begin();
    }
    /// Fetches these, and lets this requestor have them.
    void Load(const Worker::Names& names) {
        worker->SetBundlesAsDownloadable(names, true);
        worker->RequestLoadBundles(names, &requestor);
        ASSERT_TRUE(Settle());
        ASSERT_TRUE(worker->AreAllBundlesInRam(names));
    }
    bool Until(const std::function<bool()>& isSo, double frame = 1.0 / 60) {
        return RunUntil([&] { return worker->Work(), isSo(); }, frame);
    }
    bool Settle() {
        return Until([this] { return !worker->IsWorking(); });
    }
    size_t CountOf(const std::string& file) const {
        const std::vector<std::string> asked = server.Requests();
        return static_cast<size_t>(std::ranges::count(asked, "/land/" + file));
    }

    Ref<ZOAssetBundlesOperator> packs;
    std::unique_ptr<Worker> worker;
    Requestor requestor;
};

}  // namespace

TEST_F(Category, FetchesByPriorityAndWhatIsNeededFirst) {
    Begin();
    worker->SetBundlePriority("b", PriorityLayer::High);
    worker->SetBundlesAsDownloadable({"a", "b"}, true);
    EXPECT_EQ(worker->GetMaxPriorityLayer(), PriorityLayer::High);
    ASSERT_TRUE(Settle());
    EXPECT_THAT(worker->events, ElementsAre("got shared", "got b", "got a"));
    EXPECT_EQ(worker->GetDownloadProgress(Worker::Names{"a", "b"}), 1);
    EXPECT_EQ(worker->GetMaxPriorityLayer(), PriorityLayer::Low);

    worker->RequestLoadBundle("b", &requestor);
    ASSERT_TRUE(Settle());
    EXPECT_THAT(requestor.answers, ElementsAre("b: B"));
    EXPECT_TRUE(worker->IsBundleInRam("b"));
    worker->RequestUnloadBundle("b", &requestor);
    ASSERT_TRUE(Settle());
    EXPECT_THAT(worker->events, Contains("left shared"));
    EXPECT_FALSE(packs->GetLoaded("land", "shared"));

    // The next run finds them on the disk, and fetches only what has changed.
    Publish({{"a", "new A"}, {"b", "B", {"shared"}}, {"shared", "S"}});
    server.ForgetRequests();
    Restart();
    worker->SetBundlesAsDownloadable({"a", "b"}, true);
    worker->RequestLoadBundle("a", &requestor);
    ASSERT_TRUE(Settle());
    EXPECT_THAT(worker->events, ElementsAre("got a"));
    EXPECT_EQ(requestor.answers.back(), "a: new A");
}

TEST_F(Category, HealsWhenTheServerDoes) {
    const LogCapture log;
    for (const FileAnswer answer : {FileAnswer::Altered, FileAnswer::CutOff, FileAnswer::Busy, FileAnswer::Wrong, FileAnswer::Never}) {
        SCOPED_TRACE(static_cast<int>(answer));
        Files::Delete(ZOAssetBundlesCaching::GetRootFolderPath());
        server.Answer("/a", answer);
        server.ForgetRequests();
        Restart();
        worker->SetBundleAsDownloadable("a", true);
        const size_t requests = answer == FileAnswer::Altered || answer == FileAnswer::Wrong ? 2 : 3;
        ASSERT_TRUE(Until([&] { return CountOf("a") >= requests || answer == FileAnswer::Never; }, 0.1));
        EXPECT_FALSE(worker->IsBundleInCache("a"));
        EXPECT_FALSE(ZOAssetBundlesCaching::BundleExists("land", "a"));
        server.AnswerRight();
        ASSERT_TRUE(Until([&] { return worker->IsBundleInCache("a"); }, 0.1));
    }
}

TEST_F(Category, GivesUpWhatTheServerLacksUntilAskedAgain) {
    const LogCapture log;
    server.Answer("/shared", FileAnswer::Missing);
    Begin();
    worker->SetBundleAsDownloadable("b", true);
    worker->RequestLoadBundle("b", &requestor);
    ASSERT_TRUE(Settle());
    EXPECT_THAT(worker->events, ElementsAre("no shared", "no b"));
    EXPECT_THAT(requestor.answers, ElementsAre("no b"));
    EXPECT_TRUE(worker->HasCompromisedDownloads());

    server.AnswerRight();
    worker->SetBundleAsDownloadable("b", true);
    ASSERT_TRUE(Settle());
    EXPECT_EQ(requestor.answers.back(), "b: B");

    server.Answer("/a", FileAnswer::Missing);
    worker->SetBundleAsDownloadable("a", true);
    ASSERT_TRUE(Settle());
    EXPECT_EQ(worker->events.back(), "no a");
    server.AnswerRight();
    EXPECT_TRUE(Until([&] { return worker->IsBundleInCache("a"); }, 1)) << "some minutes later it is tried by itself";
}

TEST_F(Category, WorksWithoutAServerByWhatItHas) {
    Begin();
    worker->SetBundleAsDownloadable("a", true);
    ASSERT_TRUE(Settle());
    const LogCapture log;
    for (const FileAnswer answer : {FileAnswer::Missing, FileAnswer::Altered, FileAnswer::Wrong}) {
        server.Answer("/land", answer);
        Restart();
        worker->RequestLoadBundle("a", &requestor);
        worker->SetBundleAsDownloadable("b", true);
        ASSERT_TRUE(Until([&] { return worker->IsBundleInRam("a"); }));
        EXPECT_TRUE(packs->IsOffline("land"));
        server.AnswerRight();
        ASSERT_TRUE(Until([&] { return worker->IsBundleInCache("b"); }, 0.1)) << "the manifest is asked for again";
        worker->RequestClearBundle("b", false);
        ASSERT_TRUE(Settle());
        EXPECT_FALSE(worker->IsBundleInCache("b"));
    }
}

TEST_F(Category, MakesRoomOnAFullDisk) {
    Publish({{"a", Noise(2'000'000)}, {"b", "B"}});
    Begin();
    worker->SetBundleAsDownloadable("a", true);
    ASSERT_TRUE(Settle());
    const LogCapture log;
    ZOAssetBundlesCaching::freeSpaceForTests = [] { return uint64_t{100}; };
    worker->SetBundleAsDownloadable("b", true);
    ASSERT_TRUE(Settle());
    EXPECT_EQ(worker->events.back(), "no b") << "what has just come isn't given away";

    Restart();
    worker->SetBundleAsDownloadable("a", true);
    ASSERT_TRUE(Settle());
    ASSERT_TRUE(worker->IsBundleInCache("a"));
    ZOAssetBundlesCaching::freeSpaceForTests = [] {
        return ZOAssetBundlesCaching::BundleExists("land", "a") ? uint64_t{100} : uint64_t{10'000'000};
    };
    worker->SetBundleAsDownloadable("b", true);
    ASSERT_TRUE(Until([&] { return worker->IsBundleInCache("b"); }, 0.1));
    EXPECT_FALSE(worker->IsBundleInCache("a"));
    ASSERT_TRUE(Settle()) << "it doesn't come back to push out another one";
    worker->SetBundleAsDownloadable("a", true);
    EXPECT_TRUE(Until([&] { return worker->IsBundleInCache("a"); }, 0.1)) << "unless somebody asks for it";
}

TEST_F(Category, GoesOnWhenTheDiskHasRoomAgain) {
    constexpr size_t most = 8'000'000;
    Publish({{"a", "A"}, {"b", Noise(most + 1)}});
    Begin();
    const LogCapture log;
    {
        const FullDisk disk(most);
        worker->SetBundlesAsDownloadable({"a", "b"}, true);
        ASSERT_TRUE(Until([&] { return log.Contains("b wasn't downloaded"); }));
        EXPECT_TRUE(Until([&] { return worker->IsBundleInCache("a"); }, 0.1));
        EXPECT_FALSE(ZOAssetBundlesCaching::BundleExists("land", "b"));
    }
    EXPECT_TRUE(Until([&] { return worker->IsBundleInCache("b"); }, 0.1));
}

TEST_F(Category, FetchesAnewWhatCannotBeOpened) {
    Begin();
    worker->SetBundleAsDownloadable("a", true);
    ASSERT_TRUE(Settle());
    const LogCapture log;
    Files::Write(*ZOAssetBundlesCaching::GetBundlePath("land", "a"), "rotten");
    server.ForgetRequests();
    worker->RequestLoadBundle("a", &requestor);
    ASSERT_TRUE(Until([this] { return !requestor.answers.empty(); }));
    EXPECT_THAT(requestor.answers, ElementsAre("a: A"));
    EXPECT_EQ(CountOf("a"), 1u);
}

TEST_F(Category, GoesOnWithWhatItHasWhileTheServerKeepsItWaiting) {
    Begin();
    worker->SetBundlesAsDownloadable({"a", "b"}, true);
    ASSERT_TRUE(Settle());
    const LogCapture log;
    server.Answer("/land", FileAnswer::Busy);
    Restart();
    ASSERT_TRUE(Until([&] { return worker->IsReady(); }));
    server.Answer("/land", FileAnswer::Never);
    server.ForgetRequests();
    ASSERT_TRUE(Until([&] { return CountOf("land") > 0; }, 0.1));
    worker->RequestLoadBundle("a", &requestor);
    ASSERT_TRUE(Until([&] { return worker->IsBundleInRam("a"); }));
    server.AnswerRight();
    ASSERT_TRUE(Until([&] { return !packs->IsOffline("land"); }, 0.1));
}

TEST_F(Category, LetsGoWhatTheServerHasChanged) {
    Begin();
    Load({"a", "b"});
    worker->events.clear();
    Publish({{"a", "A"}, {"b", "B", {"shared"}}, {"shared", "another"}});
    packs->SetupManifest("land", true);
    EXPECT_FALSE(worker->IsReady());
    ASSERT_TRUE(Until([&] { return worker->IsReady(); }));
    EXPECT_THAT(worker->events, ElementsAre("left b", "left shared"));
    requestor.answers.clear();
    ASSERT_TRUE(Settle());
    EXPECT_THAT(requestor.answers, ElementsAre("b: B")) << "who still wants it gets it anew";
    EXPECT_EQ(worker->GetBundleLoadedData("shared")->Entries().front().bytes, "another");
}

TEST_F(Category, TellsWhoeverListens) {
    Publish({{"a", "A"}, {"b", "<scene/>", {}, "scenes/oasis.xml"}});
    Begin();
    Listener listener;
    worker->AddListener(&listener);
    worker->AddListener(&listener);
    worker->DeclareBundle(" raw ", false);
    EXPECT_TRUE(worker->BundleExists("raw"));
    server.Answer("/raw", FileAnswer::Missing);
    const LogCapture log;
    worker->RequestForcedUnloadBundle("a");
    Load({"b"});
    worker->RequestUnloadBundle("b", &requestor);
    worker->RequestClearBundle("b");
    worker->SetBundleAsDownloadable("raw", true);
    ASSERT_TRUE(Settle());
    EXPECT_THAT(listener.heard, ElementsAre("got b", "b has scenes/oasis.xml", "left b", "cleared b", "no raw"));
    worker->RemoveListener(&listener);
    Load({"a"});
    EXPECT_EQ(listener.heard.size(), 5u);
}

TEST_F(Category, ForgetsRequestorsThatAreGone) {
    Begin();
    worker->SetBundleAsDownloadable("a", true);
    {
        Requestor shortLived;
        worker->RequestLoadBundle("a", &shortLived);
        ASSERT_TRUE(Settle());
        EXPECT_THAT(shortLived.answers, ElementsAre("a: A"));
    }
    worker->ForceToWork();
    ASSERT_TRUE(Settle());
    EXPECT_FALSE(worker->IsBundleInRam("a"));
}

TEST_F(Category, LeavesMemoryAsItIsTold) {
    struct Case {
        UnloadingCriteria criteria;
        std::function<void(Worker&)> allow;
    };
    const std::vector<Case> cases = {
        {UnloadingCriteria::Always, [](Worker&) {}},
        {UnloadingCriteria::IfExceedMemoryBudget, [](Worker&) { Device::PretendUsedMemory(uint64_t{101} << 20); }},
        {UnloadingCriteria::OnDemand, [](Worker& worker) { worker.EnableUnloadsOnDemandOnce(); }},
        {UnloadingCriteria::Never, [](Worker& worker) { worker.FreeMemoryImmediate(); }},
    };
    Begin();
    for (const auto& [criteria, allow] : cases) {
        SCOPED_TRACE(Name(criteria));
        Device::PretendUsedMemory(uint64_t{99} << 20);
        worker->ConfigureDefaultBehaviours({.ramHandlingCriteria = {criteria, 100}});
        Load({"a"});
        worker->RequestUnloadBundle("a", &requestor);
        EXPECT_FALSE(worker->IsBundleInRam("a"));
        ASSERT_TRUE(Settle());
        EXPECT_EQ(packs->GetLoaded("land", "a") == nullptr, criteria == UnloadingCriteria::Always);
        allow(*worker);
        EXPECT_TRUE(Until([&] { return !packs->GetLoaded("land", "a"); }, 0.1));
        ASSERT_TRUE(Settle());
    }
    Device::Reset();
}

TEST_F(Category, AnswersByStateAndKind) {
    Begin();
    worker->ConfigureDefaultBehaviours({.autoDownload = true});
    ASSERT_TRUE(Settle());
    EXPECT_THAT(worker->GetCachedBundles(), ElementsAre("a", "b", "shared")) << "everything that is declared comes by itself";
    worker->SetLoadBundleByDefault("a", true);
    worker->SetBundlePriorityLists({"b"}, {"nobody", "a"});
    ASSERT_TRUE(Settle());
    using State = BundleStateFilter;
    using Kind = BundleDeclarationFilter;
    EXPECT_THAT(worker->GetInRamBundles(), ElementsAre("a"));
    EXPECT_THAT(worker->GetFilteredBundles(State::InCache | State::NotInRam, Kind::All), ElementsAre("b", "shared"));
    EXPECT_THAT(worker->GetFilteredBundles(State::All, Kind::All & ~Kind::Dependency), ElementsAre("a", "b"));
    EXPECT_THAT(worker->GetFilteredBundles(State::All, Kind::All, PriorityLayer::High), ElementsAre("b"));
    EXPECT_THAT(worker->GetBundlesByPriority(PriorityLayer::Low), ElementsAre("shared"));
    EXPECT_EQ(worker->GetLoadProgress(), 1.0f / 3);
    EXPECT_EQ(worker->GetUnloadProgress(Worker::Names{"a", "b"}), 0.5f);
}

TEST_F(Category, TellsWhoWantsItBackWhileTheServerIsAskedAnew) {
    Begin();
    worker->ConfigureDefaultBehaviours({.ramHandlingCriteria = {UnloadingCriteria::Never}});
    Load({"a"});
    worker->RequestUnloadBundle("a", &requestor);
    worker->RequestLoadBundle("a", &requestor);
    worker->Work();
    worker->RequestUnloadBundle("a", &requestor);  // on its way back
    packs->SetupManifest("land");
    worker->RequestLoadBundle("a", &requestor);
    requestor.answers.clear();
    ASSERT_TRUE(Settle());
    EXPECT_THAT(requestor.answers, ElementsAre("a: A"));
    EXPECT_TRUE(worker->IsBundleInRam("a"));
}
