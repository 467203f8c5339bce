#include <gmock/gmock.h>

#include <cmath>
#include <set>

#include "TestWorld.h"
#include "core/platform/DeviceUtils.h"
#include "core/platform/NativeDispatcher.h"
#include "core/platform/PluginsUtils.h"
#include "core/scene/DatabaseHandler.h"
#include "core/utils/ExtensionMethods.h"
#include "core/utils/GameUtils.h"
#include "engine/device/Device.h"
#include "engine/device/OutsideApps.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "engine/web/Http.h"

using testing::ElementsAre;

class TestRecord final : public Asset {};
REGISTER(TestRecord) {}
class OtherRecord final : public Asset {};
REGISTER(OtherRecord) {}
class TestDatabase final : public Database<TestRecord> {};
REGISTER(TestDatabase) {
    FIELDS(resources);
}

namespace {

TEST(GameUtils, ReadsNamesAndNumbers) {
    using namespace GameUtils;
    EXPECT_EQ(GetSubstringBeforeFirstOcurrenceOf("ab_cd_ef", "_#"), "ab");
    EXPECT_EQ(GetSubstringBeforeLastOcurrenceOf("ab_cd_ef", "_#"), "ab_cd");
    EXPECT_EQ(GetSubstringBeforeLastOcurrenceOf("ab", "_"), "ab");
    for (const char* number : {"007", "٣", "½", "Ⅳ"}) EXPECT_TRUE(IsNumber(number)) << number;
    for (const char* text : {"", "12a", "-1", "1 "}) EXPECT_FALSE(IsNumber(text)) << text;

    EXPECT_EQ(DateTimeToDateStr(*DateTime::From(2024, 3, 7, 9, 5, 59)), "2024_3_7_9_5");
    EXPECT_EQ(DateStrToDateTime("2024_3_7_9_5"), DateTime::From(2024, 3, 7, 9, 5));
    EXPECT_FALSE(DateStrToDateTime("2024_3_7_9"));
    EXPECT_FALSE(DateStrToDateTime("2024_3_x_9_5"));
}

TEST(GameUtils, CapsCurrency) {
    EXPECT_EQ(GameUtils::CurrencyTrim(uint64_t{2'000'000'001}), 2'000'000'000);
    EXPECT_EQ(GameUtils::CurrencyTrim(uint64_t{5}), 5);
    EXPECT_EQ(GameUtils::CurrencyTrim(-1), 2'000'000'000);
    EXPECT_TRUE(DataUtils::IsCurrencyOver(-1));
    EXPECT_FALSE(DataUtils::IsCurrencyOver(2'000'000'000));
}

TEST(GameUtils, WalksTrees) {
    TestWorld world;
    SceneObject &a = SceneObject::Create("A"), &b = SceneObject::Create("B", &a), &c = SceneObject::Create("C", &b),
                &d = SceneObject::Create("D", &a);
    EXPECT_EQ(GameUtils::GetFullName(c), "A.B.C");
    EXPECT_EQ(GameUtils::FindChildRecursive(a, "C"), &c);
    EXPECT_EQ(GameUtils::ActivateChild(a, "D"), &d);
    EXPECT_FALSE(b.IsActive());
    EXPECT_TRUE(d.IsActive());
    GameUtils::DestroyChildren(a);
    EXPECT_EQ(a.ChildCount(), 2);
    world.RunFrame();
    EXPECT_EQ(a.ChildCount(), 0);
}

TEST(Chance, NoItemStaysWhenShuffled) {
    for (int seed = 0; seed < 50; ++seed) {
        std::vector<int> list{0, 1, 2, 3, 4}, same = list;
        ListExtensions::Shuffle(list, seed);
        ListExtensions::Shuffle(same, seed);
        EXPECT_EQ(list, same);
        for (int i = 0; i < 5; ++i) EXPECT_NE(list[i], i);
        EXPECT_EQ(std::set<int>(list.begin(), list.end()).size(), 5u);
    }
}

TEST(Chance, GaussianNumbersLieAroundTheMiddle) {
    Random::Shared().Seed(7);
    double sum = 0, squares = 0;
    constexpr int Count = 20'000;
    for (int i = 0; i < Count; ++i) {
        float value = GaussianRandom::NextGaussian(10, 2);
        sum += value;
        squares += (value - 10) * (value - 10);
        ASSERT_NEAR(GaussianRandom::NextGaussianClamped(0, 10), 5, 5);
    }
    EXPECT_NEAR(sum / Count, 10, 0.1);
    EXPECT_NEAR(std::sqrt(squares / Count), 2, 0.1);
}

TEST(ListExtensions, CutAndJoin) {
    using namespace ListExtensions;
    std::vector list{1, 2, 3};
    EXPECT_EQ(InsertSort(list, 2), 2);
    EXPECT_THAT(list, ElementsAre(1, 2, 2, 3));
    EXPECT_THAT(SubList(list, 2, 10), ElementsAre(2, 3));
    EXPECT_THAT(SubList(list, -5, 1), ElementsAre(1));
    EXPECT_THAT(SubList(list, 9, 1), ElementsAre());
    EXPECT_EQ(Log(std::vector{1, 2}, ", ", "[]"), "[1, 2]");
    EXPECT_EQ(Log(std::vector{1, 2}, ", ", "["), "1, 2");
    EXPECT_EQ(Log(std::vector<int>(), ", ", "[]"), "empty");
    EXPECT_EQ(CreateCSV(std::vector{1, 2}, ';'), "1;2");
}

TEST(ExtensionMethods, FindTheNearestPointFromAbove) {
    struct Case {
        Vector3 point;
        float t;
    };
    for (auto [point, t] : {Case{{5, 9, 3}, 0.5f}, Case{{20, 0, 0}, 1}, Case{{-1, 0, 0}, 0}}) {
        float along = -1;
        EXPECT_EQ(ExtensionMethods::GetSpPoint(point, {0, 5, 0}, {10, 7, 0}, along), Vector3(10 * t, 0, 0));
        EXPECT_EQ(along, t);
    }
    EXPECT_EQ(ExtensionMethods::ConvertFloatToDouble(NAN), 0);
}

TEST(DownloadFile, KeepsTheCopyWhenARequestFails) {
    TemporaryPlayerFolder folder;
    Settings::Reopen();
    TestWorld world;
    Component& caller = SceneObject::Create("caller").Add<NativeDispatcher>();
    Files::Write(folder.Path() + "/ news.txt", "old");
    Settings::Player().SetInt("news.txt", 3);
    std::vector<std::string> texts;
    auto receive = [&](const std::string& text) { texts.push_back(text); };
    GameUtils::DownloadFile(caller, "http://127.0.0.1:1/news.txt", receive, 3);
    EXPECT_THAT(texts, ElementsAre("old"));
    GameUtils::DownloadFile(caller, "http://127.0.0.1:1/news.txt", receive, 4);
    for (int i = 0; i < 500 && texts.size() < 2; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        Http::DeliverFinished();
    }
    EXPECT_THAT(texts, ElementsAre("old", ""));
    EXPECT_EQ(Files::Read(folder.Path() + "/ news.txt"), "old");
    EXPECT_EQ(Settings::Player().GetInt("news.txt"), 3);
    Settings::Reopen();
}

TEST(Databases, AreFoundByWhatTheyHold) {
    TestWorld world;
    std::vector<Ref<Asset>> assets = Assets::LoadText(R"(<assets>
        <TestRecord name="Sand"/> <OtherRecord name="none"/>
        <TestDatabase name="First" resources="Sand"/> <TestDatabase name="Second"/>
    </assets>)",
                                                      "test");
    ASSERT_EQ(assets.size(), 4u);
    DatabaseHandler& handler = SceneObject::Create("databases").Add<DatabaseHandler>();
    handler.databases = {assets[1], assets[2], assets[3]};
    auto& second = SceneObject::Create("again").Add<DatabaseHandler>();
    Ref<Component> again = &second;
    world.RunFrame();
    EXPECT_FALSE(again);

    auto& database = DatabaseHandler::GetDatabaseOfType<TestDatabase>();
    EXPECT_EQ(database.name, "First");
    EXPECT_EQ(database.Get("sAND"), assets[0].Get());
    EXPECT_EQ(database.Get("Ice"), nullptr);
    EXPECT_EQ(DatabaseHandler::GetAllResourcesOfType<TestRecord>().size(), 1u);
    EXPECT_THROW(DatabaseHandler::GetAllResourcesOfType<OtherRecord>(), std::runtime_error);

    Assets::Unload(*assets[0]);
    EXPECT_EQ(database.Get("Sand"), nullptr);
    try {
        database.CheckAllResources();
        ADD_FAILURE();
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "NullReference found in First at position 0");
    }
    Assets::UnloadAll();
}

TEST(NativeDispatcher, HandsMessagesToWhoRegisteredLast) {
    TestWorld world;
    std::vector<std::string> heard;
    NativeDispatcher& dispatcher = NativeDispatcher::Instance();
    auto hear = [&](std::string who) {
        return [&heard, who](const std::optional<std::string>& payload) { heard.push_back(who + ":" + payload.value_or("none")); };
    };
    dispatcher.RegisterEvent("a", hear("first"));
    dispatcher.RegisterEvent("a", hear("second"));
    for (std::string message : {"a|b|c", "a", "unknown|x", "|x"}) World::Current().Find("__dispatcher")->Send("dispatch", message);
    EXPECT_THAT(heard, ElementsAre("second:b|c", "second:none"));
}

TEST(AlertBox, AnswersThroughTheDispatcher) {
    TestWorld world;
    NativeDialog::Question asked;
    NativeDialog::SetPresenter([&](const NativeDialog::Question& question, auto answer) {
        asked = question;
        answer(question.buttons.back());
    });
    std::string pressed;
    AlertViewBindings::AlertBox("", "Quit?", "No", {"Yes"}, false);
    NativeDispatcher::Instance().RegisterEvent("alertButtonClicked", [&](const auto& button) {
        NativeDispatcher::Instance().RemoveEvent("alertButtonClicked");
        pressed = button.value_or("");
    });
    world.RunFrame();
    world.RunFrame();
    EXPECT_EQ(pressed, "Yes");
    EXPECT_THAT(asked.buttons, ElementsAre("No", "Yes"));
    EXPECT_FALSE(asked.pausesGame);
    NativeDialog::SetPresenter({});
}

TEST(DeviceFacts, ReachTheGame) {
    using enum MemoryInfo::RamCategory;
    for (auto [megabytes, category] : {std::pair{1060, Small}, {1061, Standard}, {3599, Standard}, {3600, High}}) {
        DeviceFacts facts;
        facts.systemMemory = megabytes;
        facts.versionCode = 115;
        Device::SetFacts(facts);
        EXPECT_EQ(MemoryInfo::GetDeviceRamCategory(), category) << megabytes;
    }
    EXPECT_EQ(PluginsUtils::GetVersionCode(), "115");
    EXPECT_EQ(PluginsUtils::GetVersionType(), "DST");
    Device::PretendUsedMemory(1'572'864 + 1000);
    EXPECT_EQ(MemoryInfo::GetUsedRam(), 1.5);
    Device::Reset();
    EXPECT_EQ(AssetBundleUtility::GetBundleManagerSuffix("environments"), "Android_environments");
    EXPECT_EQ(PluginsUtils::YenHack("￥5"), " ¥5");

    std::string opened;
    Browser::Redirect([&](const std::string& address) { opened = address; });
    Corvalen::KRPrime::Webpage::OpenWebpage("file:///etc/passwd");
    EXPECT_EQ(opened, "");
    Corvalen::KRPrime::Webpage::OpenWebpage("https://example.com/odds");
    EXPECT_EQ(opened, "https://example.com/odds");
    Browser::Redirect(nullptr);
}

}  // namespace
