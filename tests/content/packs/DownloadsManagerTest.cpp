#include <gmock/gmock.h>

#include "content/packs/PackWorld.h"
#include "content/packs/ZODownloadsManager.h"
#include "engine/data/Log.h"

using namespace Corvalen::ZODownloader;
using testing::ElementsAre;

namespace {

struct Listener : Tracked, ZODownloadsManager::IListener {
    void OnFileDownloaded(const ZODownloadsManager::FileIdentifier& file) override { heard.push_back(file.Id); }
    void OnFileDownloadingFailed(const std::string& id, ErrorReason) override { heard.push_back("no " + id); }
    std::vector<std::string> heard;
};

class Downloads : public Corvalen::ZOAssetBundles::PackWorld {};

}  // namespace

TEST_F(Downloads, ComeOneAfterAnother) {
    for (const char* file : {"a", "b", "c"}) server.Write(file, file);
    ZODownloadsManager& downloads = SceneObject::Create("downloads").Add<ZODownloadsManager>();
    downloads.SimultaneousDownloads = downloads.Attempts = 1;
    Listener listener, late;
    downloads.Subscribe(&listener);
    for (const char* file : {"a", "b", "c", "missing"}) downloads.PrepareDownload(file, server.Url() + "/" + file);
    downloads.PrepareDownload("folder", server.Url() + "/");
    const LogCapture log;
    downloads.StartAllDownloads(false);
    ASSERT_TRUE(RunUntil([&] { return listener.heard.size() == 4; }));
    EXPECT_THAT(listener.heard, ElementsAre("no missing", "c", "b", "a"));
    EXPECT_EQ(Files::Read(Files::PlayerFolder() + "/GenericDownloadedFiles/b"), "b");
    EXPECT_TRUE(downloads.FileWasDownloadedInCurrentSession("b"));

    downloads.Subscribe(&late, "b", ZODownloadsManager::CallbackTrigger::AlreadyDone);
    server.ForgetRequests();
    downloads.PrepareAndStartDownload("b", server.Url() + "/b", {}, true);
    EXPECT_THAT(late.heard, ElementsAre("b", "b"));
    EXPECT_TRUE(server.Requests().empty()) << "it is here already";

    server.Write("missing", "found");
    EXPECT_TRUE(downloads.StartNextDownload(false)) << "what failed may be tried again";
    ASSERT_TRUE(RunUntil([&] { return listener.heard.back() == "missing"; }));
}
