/*
 * Checks the sprite cache against a small server of pictures: requests for the same address share
 * one download, bad pictures are reported as failures, and a full category drops its least
 * recently asked sprite. Each callback adds a word to one list, from which the tests read results
 * and order.
 */
#include <gmock/gmock.h>

#include "content/SpriteCacheManager.h"
#include "content/packs/PackWorld.h"
#include "engine/canvas/Sprite.h"
#include "engine/picture/Image.h"

using testing::ElementsAre;

namespace {

class SpriteCache : public Corvalen::ZOAssetBundles::PackWorld {
protected:
    SpriteCache() : cache(SceneObject::Create("pictures").Add<SpriteCacheManager>()) {
        for (const char* name : {"a", "b", "c"}) server.Write(name, Image(20, 20).ToPng());
        server.Write("tiny", Image(8, 8).ToPng());
        server.Write("text", "no picture");
    }
    ~SpriteCache() { Assets::UnloadAll(); }
    // Returns the sprite at once if the cache has it, and null while it is still to be fetched.
    // The callback comes in both cases.
    Sprite* Ask(const std::string& name) {
        return cache.GetSpriteFromCache(
            server.Url() + "/" + name, ISpriteCache::TEMPORARY_CATEGORY, 128,
            [this, name](Sprite* sprite, const std::string&) { answers.push_back(name + (sprite ? "" : " empty")); },
            [this, name](const std::string&) { answers.push_back("no " + name); });
    }
    // The second Ask collects the sprite that has arrived. It also adds another answer and counts
    // as a use.
    Ref<Sprite> Fetch(const std::string& name) {
        const size_t before = answers.size();
        Ask(name);
        RunUntil([&] { return answers.size() > before; });
        return Ask(name);
    }

    SpriteCacheManager& cache;
    std::vector<std::string> answers;
};

}  // namespace

TEST_F(SpriteCache, FetchesEachPictureOnce) {
    for (const char* name : {"a", "a", "missing", "tiny", "text", "b"}) EXPECT_FALSE(Ask(name));
    ASSERT_TRUE(RunUntil([this] { return answers.size() == 6; }));
    EXPECT_THAT(answers, ElementsAre("a", "a", "no missing", "no tiny", "no text", "b"));
    EXPECT_THAT(server.Requests(), ElementsAre("/a", "/missing", "/tiny", "/text", "/b"));
    const Ref<Sprite> first = Ask("a");
    EXPECT_TRUE(first);
    EXPECT_EQ(answers.back(), "a");

    cache.RemoveSpriteFromCache(server.Url() + "/a");
    EXPECT_TRUE(first) << "who shows it keeps it";
    EXPECT_FALSE(Ask("a"));
    // Six earlier answers, one from the cached a, and one from fetching it again make eight.
    ASSERT_TRUE(RunUntil([this] { return answers.size() == 8; }));
}

// With room for two, asking for a again leaves b as the oldest, so c pushes b out. Its reference
// turns empty, unlike after the explicit removal above.
TEST_F(SpriteCache, LetsGoOfWhatNobodyAskedForLongest) {
    const Ref<Sprite> a = Fetch("a"), b = Fetch("b");
    cache.SetCacheSize(ISpriteCache::TEMPORARY_CATEGORY, 2);
    Ask("a");
    const Ref<Sprite> c = Fetch("c");
    EXPECT_TRUE(a && c);
    EXPECT_FALSE(b);
}
