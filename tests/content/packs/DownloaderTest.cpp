#include "content/packs/PackWorld.h"
#include "content/packs/ZODownloader.h"
#include "engine/data/Log.h"

using namespace Corvalen::ZOAssetBundles;
using namespace Corvalen::ZODownloader;

namespace {

class Downloader : public PackWorld {
protected:
    Downloader() { server.Write("file", std::string(100'000, 'x')); }

    /// How a download ends, or nothing in time.
    std::optional<std::optional<ErrorReason>> Fetch(const std::string& url, double frame = 1.0 / 60) {
        std::optional<std::optional<ErrorReason>> result;
        Component& owner = SceneObject::Create("owner").Add<Owner>();
        owner.Start(WaitForDownloadedFile(
            target, url, [&](std::optional<ErrorReason> reason) { result = reason; }, [this] { ++failures; }, operation, 0));
        RunUntil([&] { return result.has_value(); }, frame);
        return result;
    }

    class Owner : public Component {};
    const std::string target = folder.Path() + "/fetched";
    std::shared_ptr<FileOperation> operation = std::make_shared<FileOperation>();
    int failures = 0;
};

}  // namespace

TEST_F(Downloader, TellsHowItEnded) {
    struct Case {
        const char* what;
        FileAnswer answer;
        std::optional<ErrorReason> reason;
        size_t requests;
        double frame = 1.0 / 60;
    };
    const LogCapture log;
    for (const Case& c :
         {Case{"404", FileAnswer::Missing, ErrorReason::InternalError, 3}, Case{"503", FileAnswer::Busy, ErrorReason::NetworkError, 3},
          Case{"cut off", FileAnswer::CutOff, ErrorReason::NetworkError, 3},
          Case{"stalls", FileAnswer::Never, ErrorReason::Timeout, 1, 0.1}, Case{"all well", FileAnswer::Right, std::nullopt, 1}}) {
        SCOPED_TRACE(c.what);
        server.Answer("file", c.answer);
        server.ForgetRequests();
        failures = 0;
        const auto result = Fetch(server.Url() + "/file", c.frame);
        ASSERT_TRUE(result);
        EXPECT_EQ(*result, c.reason);
        EXPECT_EQ(server.Requests().size(), c.requests);
        EXPECT_EQ(failures, c.reason ? 1 : 0);
        EXPECT_EQ(Files::Exists(target), !c.reason);
    }
    // A failure leaves what was there before.
    server.Answer("file", FileAnswer::CutOff);
    Fetch(server.Url() + "/file");
    EXPECT_EQ(Files::Size(target), 100'000u);

    EXPECT_EQ(*Fetch("no address"), ErrorReason::InternalError);
    EXPECT_EQ(*Fetch("http://127.0.0.1:1/file"), ErrorReason::NetworkError) << "nobody is there";
    operation->aborted = true;
    server.Answer("file", FileAnswer::Late, 1);
    EXPECT_EQ(*Fetch(server.Url() + "/file"), ErrorReason::Aborted);
}
