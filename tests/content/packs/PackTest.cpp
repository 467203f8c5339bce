#include <gmock/gmock.h>

#include "content/packs/Pack.h"
#include "content/packs/PackManifest.h"
#include "content/packs/ZOAssetBundlesCaching.h"
#include "engine/data/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "engine/time/Clocks.h"

using namespace Corvalen::ZOAssetBundles;
using testing::ElementsAre;

TEST(Pack, OpensOnlyAsItWasMade) {
    const std::string bytes = Pack::Make({{"scenes/oasis.xml", "<scene/>"}, {"pictures/logo.png", std::string("\0\1\2", 3)}});
    const auto pack = Pack::Parse(bytes, "test");
    ASSERT_TRUE(pack);
    EXPECT_EQ(pack->Find("pictures/logo.png")->bytes, std::string_view("\0\1\2", 3));
    EXPECT_THAT(pack->ScenePaths(), ElementsAre("scenes/oasis.xml"));
    EXPECT_TRUE(IsHash(pack->Hash()));

    const LogCapture log;
    for (size_t i = 0; i < bytes.size(); ++i) {
        std::string altered = bytes;
        altered[i] ^= 1;
        ASSERT_FALSE(Pack::Parse(altered, "test")) << "byte " << i;
        ASSERT_FALSE(Pack::Parse(bytes.substr(0, i), "test")) << "cut at " << i;
    }
    EXPECT_FALSE(Pack::Parse(bytes + "x", "test"));
}

TEST(Pack, NamesLeadNowhereElse) {
    for (const char* name : {"tier_1", "desert/desert_shared", "a.b"}) EXPECT_TRUE(Pack::IsName(name)) << name;
    for (const char* name : {"", "/etc", "../a", "a/../b", "a//b", "a/", ".", "a\\b", "A", "a b", "x.cache", "x.manifest", "x_tmp", "a/.b"})
        EXPECT_FALSE(Pack::IsName(name)) << name;
    EXPECT_FALSE(ZOAssetBundlesCaching::GetBundlePath("land", "../other/pack"));
    EXPECT_FALSE(ZOAssetBundlesCaching::GetBundlePath("..", ".."));
}

TEST(Pack, ManifestsTellHashes) {
    const std::string hash = "0123456789abcdef0123456789abcdef";
    using namespace ZOAssetBundlesManifestUtils;
    EXPECT_EQ(GetBundleHashFromManifestContent(ToText(hash)), hash);
    EXPECT_EQ(GetBundleHashFromManifestContent("Hashes:\n  TypeTreeHash:\n    Hash: 1\n  AssetFileHash:\n    Hash: " + hash), hash);
    EXPECT_EQ(GetBundleHashFromManifestContent("Other:\n  AssetFileHash:\n    Hash: " + hash), std::nullopt);
    EXPECT_EQ(GetBundleHashFromManifestContent(""), std::nullopt);

    CategoryManifest manifest;
    manifest.packs = {{"shared", {hash, {}}}, {"desert/oasis", {hash, {"shared"}}}};
    const auto read = CategoryManifest::Read(*Pack::Parse(Pack::Make({{CategoryManifest::fileName, manifest.ToText()}}), "test"));
    ASSERT_TRUE(read && read->Find("desert/oasis"));
    EXPECT_THAT(read->Find("desert/oasis")->dependencies, ElementsAre("shared"));
    EXPECT_FALSE(read->Find("elsewhere"));
}

namespace {

/// Packs that were used one second after another.
class Cache : public testing::Test {
protected:
    Cache() { ZOAssetBundlesCaching::Forget(); }
    ~Cache() override { ZOAssetBundlesCaching::Forget(), ZOAssetBundlesCaching::isInUse = {}; }

    void Keep(const std::string& name) {
        clocks.Advance(1);
        Files::Write(place + name, std::string(mostBytes, 'x'));
        Files::Write(place + name + ".manifest", ZOAssetBundlesManifestUtils::ToText(std::string(32, 'a')));
        ASSERT_TRUE(ZOAssetBundlesCaching::GenerateCacheFileFromManifest("land", name));
    }
    std::vector<std::string> Left() const { return Files::List(place); }
    /// A disk that has just room for the packs that are on it now.
    void FillDisk() {
        constexpr uint64_t margin = 1000 * 1024;
        ZOAssetBundlesCaching::freeSpaceForTests = [this] {
            return margin +
                   mostBytes * static_cast<uint64_t>(4 - std::ranges::count_if(Left(), [](const auto& file) { return file.size() == 1; }));
        };
    }

    static constexpr size_t mostBytes = 1000;
    TemporaryPlayerFolder folder;
    ManualClocks clocks;
    const std::string place = ZOAssetBundlesCaching::GetRootFolderPath() + "/land/";
};

}  // namespace

TEST_F(Cache, GivesWayToWhatIsUsedLess) {
    for (const char* name : {"a", "b", "c", "d"}) Keep(name);
    FillDisk();
    constexpr int64_t two = 2 * mostBytes;
    EXPECT_FALSE(ZOAssetBundlesCaching::CleanUpEnoughDiskSpace(two, 0)) << "what came in this run stays";

    ASSERT_TRUE(ZOAssetBundlesCaching::Initialize("land"));
    clocks.Advance(10);
    ZOAssetBundlesCaching::UpdateUnixTimeStamp("land", "a");
    ZOAssetBundlesCaching::isInUse = [](const std::string&, const std::string& bundle) { return bundle == "b"; };
    EXPECT_FALSE(ZOAssetBundlesCaching::CleanUpEnoughDiskSpace(2 * two, 0));
    EXPECT_EQ(Left().size(), 8u) << "nothing goes for what wouldn't fit anyway";
    EXPECT_TRUE(ZOAssetBundlesCaching::CleanUpEnoughDiskSpace(two, 0));
    EXPECT_THAT(Left(), ElementsAre("a", "a.cache", "b", "b.cache"));

    ZOAssetBundlesCaching::OnLostFocus();
    EXPECT_THAT(*Files::Read(place + "a.cache"), testing::EndsWith(std::to_string(WallClock::UnixSeconds())));
}

TEST_F(Cache, ForgetsWhatIsDamaged) {
    for (const char* name : {"good", "cut"}) Keep(name);
    Files::Write(place + "cut.cache", std::string(20, 'a'));
    Files::Write(place + "came", "content");
    Files::Write(place + "came.manifest", ZOAssetBundlesManifestUtils::ToText(std::string(32, 'b')));
    Files::Write(place + "wrong", "content");
    Files::Write(place + "wrong.manifest", "nothing");
    Files::Write(place + "half_tmp", "content");
    Files::Write(place + "half_tmp.part12-3", "cont");
    const LogCapture log;
    EXPECT_TRUE(ZOAssetBundlesCaching::Initialize("land"));
    EXPECT_THAT(Left(), ElementsAre("came", "came.cache", "good", "good.cache"));
    EXPECT_EQ(log.Count(LogLevel::Warning), 2);
    EXPECT_EQ(ZOAssetBundlesCaching::LocalHashIsInRam("land", "came"), std::string(32, 'b'));
    EXPECT_FALSE(ZOAssetBundlesCaching::ClearCache()) << "it is in use";
}
