#pragma once

#include <chrono>
#include <functional>
#include <thread>

#include "TestWorld.h"
#include "content/packs/Pack.h"
#include "content/packs/PackManifest.h"
#include "content/packs/ZOAssetBundlesCaching.h"
#include "engine/storage/Files.h"
#include "engine/storage/FullDisk.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "engine/web/Http.h"
#include "server/files/FileServer.h"

namespace Corvalen::ZOAssetBundles {

/// A content server with one category, and an empty device.
class PackWorld : public testing::Test {
protected:
    PackWorld() : server(folder.Path() + "/server") { ZOAssetBundlesCaching::Forget(); }
    ~PackWorld() override { ZOAssetBundlesCaching::Forget(); }

    struct Made {
        std::string name, content;
        std::vector<std::string> dependencies = {};
        std::string file = "text.txt";
    };
    /// Puts packs of one file each on the server, and the manifest of all of them.
    void Publish(const std::vector<Made>& packs, const std::string& category = "land") {
        CategoryManifest manifest;
        for (const Made& made : packs) {
            const std::string bytes = Pack::Make({{made.file, made.content}}), hash = Pack::Parse(bytes, made.name)->Hash();
            server.Write(category + "/" + made.name, bytes);
            server.Write(category + "/" + made.name + ".manifest", ZOAssetBundlesManifestUtils::ToText(hash));
            manifest.packs[made.name] = {hash, made.dependencies};
        }
        server.Write(category + "/" + category, Pack::Make({{CategoryManifest::fileName, manifest.ToText()}}));
    }

    /// Runs frames of this length until the condition holds; false after ten real seconds.
    bool RunUntil(const std::function<bool()>& isSo, double frame = 1.0 / 60) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (!isSo()) {
            if (std::chrono::steady_clock::now() > end) return false;
            Http::DeliverFinished();
            world.RunFrame(frame);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return true;
    }

    TemporaryPlayerFolder folder;
    FileServer server;
    TestWorld world;
};

}  // namespace Corvalen::ZOAssetBundles
