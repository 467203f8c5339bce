// What content packs promise: they cost nothing while nothing happens, and a course that is on the disk opens at once.
#include "Ratio.h"
#include "content/packs/Pack.h"
#include "content/packs/PackManifest.h"
#include "content/packs/ZOAssetBundlesCaching.h"
#include "content/packs/ZOAssetBundlesOperator.h"
#include "content/packs/ZOAssetBundlesWorker.h"
#include "engine/objects/World.h"
#include "engine/storage/Files.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "engine/web/Http.h"

using namespace Corvalen::ZOAssetBundles;

namespace {

// Together 3,300 packs, spread over one worker for each category.
constexpr int categories = 11, packsOfEach = 300;
constexpr double frame = 1.0 / 60;

/// A category on this disk, with its manifest.
std::string Publish(const std::string& folder, const std::string& name) {
    CategoryManifest manifest;
    // Each entry holds a string of 32 letters and a list that names pack_0, and pack_0 itself is
    // no exception. Only the manifest is written below, not the packs it lists.
    for (int i = 0; i < packsOfEach; ++i) manifest.packs["pack_" + std::to_string(i)] = {std::string(32, 'a'), {"pack_0"}};
    // The manifest's file has the same name as its folder, such as server/category_3/category_3,
    // while the returned address ends at the folder.
    Files::Write(folder + "/" + name + "/" + name, Pack::Make({{CategoryManifest::fileName, manifest.ToText()}}));
    return "file://" + folder + "/" + name;
}

}  // namespace

int main() {
    Ratios ratios;
    const TemporaryPlayerFolder folder;
    {
        World world;
        SceneObject::Create("packs").Add<ZOAssetBundlesOperator>();
        std::vector<ZOAssetBundlesWorker> workers(categories);
        for (int i = 0; i < categories; ++i) workers[i].Initialize(Publish(folder.Path() + "/server", "category_" + std::to_string(i)));
        const auto work = [&] {
            for (ZOAssetBundlesWorker& worker : workers) worker.Work();
        };
        const auto isWorking = [](const ZOAssetBundlesWorker& worker) { return worker.IsWorking(); };
        // Frames and work alternate until no worker is busy any more, so loading the manifests is
        // over before anything is timed.
        while (std::ranges::any_of(workers, isWorking)) {
            world.RunFrame();
            work();
        }
        for (ZOAssetBundlesWorker& worker : workers)
            for (int i = 0; i < packsOfEach; ++i) worker.DeclareBundle("pack_" + std::to_string(i));
        // One pass outside the measurement takes up what the new declarations may have caused, so
        // that the next line times workers with nothing to do.
        work();
        ratios.AtMost("11 categories with 300 packs and nothing to do / a frame", ratios.Time(work) / frame, 0.01);
        const auto choose = [&] {
            // Asked for again before each pass, so that every sample pays for the request and the
            // search, not just the first one.
            for (ZOAssetBundlesWorker& worker : workers) worker.EnableUnloadsOnDemandOnce();
            work();
        };
        ratios.AtMost("the same, looking through all packs for something to do / a frame", ratios.Time(choose) / frame, 0.1);
        // The workers go while the world is still there.
        for (ZOAssetBundlesWorker& worker : workers) worker.Destroy();
    }

    std::vector<std::pair<std::string, std::string>> files;
    for (const char* file : {"forest_windmill.mesh", "forest_windmill.collider", "forest_windmill.png", "forest_windmill.xml"})
        files.emplace_back(file, Files::Read(std::string(ASSETS "/courses/") + file).value());
    const std::string path = folder.Path() + "/course";
    // The four files of a course go into one pack on the disk, so the measurement below opens a
    // real course and not an invented one.
    Files::Write(path, Pack::Make(files));
    std::printf("a course has %.1f MB\n", static_cast<double>(Files::Size(path)) / 1e6);
    // The limit is the whole 0.2 seconds, as the ratio may reach 1.
    ratios.AtMost("opening a cached course / 0.2 seconds", ratios.Time([&] { Pack::Open(path); }) / 0.2, 1);
    Http::Stop();
    return ratios.Result();
}
