#include <gmock/gmock.h>

#include "content/packs/PackWorld.h"
#include "content/packs/ZOAssetBundlesOperator.h"
#include "content/packs/ZOAssetBundlesWorker.h"
#include "engine/data/Log.h"

using namespace Corvalen::ZOAssetBundles;
using testing::Contains;
using testing::ElementsAre;

namespace {

struct Worker : ZOAssetBundlesWorker {
    ~Worker() override { Destroy(); }
    void OnNewBundleDownloadSucceeded(const std::string& bundle) override { events.push_back("got " + bundle); }
    void OnNewBundleDownloadFailed(const std::string& bundle) override { events.push_back("no " + bundle); }
    void OnBundleUnloadFromRam(const std::string& bundle) override { events.push_back("left " + bundle); }
    std::vector<std::string> events;
};

struct Requestor : IBundleRequestor {
    void OnRequestedBundleLoaded(const std::string& bundle, const std::shared_ptr<const Pack>& pack) override {
        answers.push_back(bundle + ": " + std::string(pack->Entries().front().bytes));
    }
    void OnRequestedBundleLoadingFailed(const std::string& bundle) override { answers.push_back("no " + bundle); }
    std::vector<std::string> answers;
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
    Begin();
    worker->SetBundleAsDownloadable("a", true);
    ASSERT_TRUE(Settle());
    const LogCapture log;
    ZOAssetBundlesCaching::freeSpaceForTests = [] { return uint64_t{100}; };
    worker->SetBundleAsDownloadable("b", true);
    ASSERT_TRUE(Settle());
    EXPECT_EQ(worker->events.back(), "no b") << "what has just come isn't given away";

    Restart();
    ZOAssetBundlesCaching::freeSpaceForTests = [] {
        return ZOAssetBundlesCaching::BundleExists("land", "a") ? uint64_t{100} : uint64_t{10'000'000};
    };
    worker->SetBundleAsDownloadable("b", true);
    ASSERT_TRUE(Until([&] { return worker->IsBundleInCache("b"); }, 0.1));
    EXPECT_FALSE(ZOAssetBundlesCaching::BundleExists("land", "a"));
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
