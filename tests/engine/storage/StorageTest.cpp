#include <gtest/gtest.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/data/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/GameFiles.h"
#include "engine/storage/ProtectedSettings.h"
#include "engine/storage/Settings.h"
#include "engine/storage/TemporaryPlayerFolder.h"

namespace {

TEST(Settings, RememberThreeKindsOfValues) {
    TemporaryPlayerFolder folder;
    std::string withZero("a\0b é", 6);
    Settings& settings = Settings::Player();
    settings.SetInt("n", -7);
    settings.SetFloat("f", 0.1f);
    settings.SetText("t", withZero);
    settings.SetText("gone", "x");
    EXPECT_TRUE(settings.Save());
    settings.SetFloat("n", 2);  // one key space: the whole number is gone
    settings.Delete("gone");
    Settings::Reopen();

    Settings& again = Settings::Player();
    EXPECT_EQ(again.GetInt("n", 5), 5);
    EXPECT_EQ(again.GetFloat("n"), 2);
    EXPECT_EQ(again.GetFloat("f"), 0.1f);
    EXPECT_EQ(again.GetText("t"), withZero);
    EXPECT_FALSE(again.Has("gone"));
    again.DeleteAll();
    again.SetInt("new", 1);
    Settings::Reopen();
    EXPECT_FALSE(Settings::Player().Has("f"));
    EXPECT_EQ(Settings::Player().GetInt("new"), 1);
}

TEST(Settings, SurviveADeathInTheMiddleOfASave) {
    TemporaryPlayerFolder folder;
    std::string path = folder.Path() + "/s.db";
    int last = 0;
    for (int round = 0; round < 5; round++) {
        int progress[2];
        ASSERT_EQ(pipe(progress), 0);
        pid_t child = fork();
        if (child == 0) {
            Settings settings(path);
            for (int i = settings.GetInt("0") + 1;; i++) {
                for (int key = 0; key < 50; key++) settings.SetInt(std::to_string(key), i);
                if (!settings.Save() || write(progress[1], &i, sizeof i) != sizeof i) _exit(1);
            }
        }
        close(progress[1]);
        int saved = 0;
        for (int i = 0; i < 10 + round; i++) ASSERT_EQ(read(progress[0], &saved, sizeof saved), static_cast<ssize_t>(sizeof saved));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        close(progress[0]);

        Settings settings(path);
        EXPECT_GE(settings.GetInt("0"), saved);
        EXPECT_GT(saved, last);
        last = settings.GetInt("0");
        for (int key = 0; key < 50; key++) ASSERT_EQ(settings.GetInt(std::to_string(key)), last);
    }
}

TEST(Settings, StartAnewWhenTheirFileIsBroken) {
    TemporaryPlayerFolder folder;
    std::string path = folder.Path() + "/s.db";
    Files::Write(path, std::string(5000, 'x'));
    LogCapture log;
    {
        Settings settings(path);
        settings.SetInt("a", 1);
        EXPECT_TRUE(settings.Save());
    }
    EXPECT_EQ(Settings(path).GetInt("a"), 1);
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
    EXPECT_EQ(Files::Size(path + ".broken"), 5000u);
}

TEST(Settings, StartAnewWhenAFolderStandsInTheirPlace) {
    TemporaryPlayerFolder folder;
    const std::string path = folder.Path() + "/s.db";
    Files::CreateFolder(path);
    LogCapture log;
    Settings settings(path);
    EXPECT_TRUE(settings.IsKept());
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

TEST(ProtectedSettings, LieSealedOnTheDisk) {
    TemporaryPlayerFolder folder;
    Settings& settings = Settings::Player();
    settings.SetText("token", "old plain");
    EXPECT_EQ(ProtectedSettings::Player().GetText("token"), "old plain");
    ProtectedSettings::Player().SetText("token", "secret");
    std::string sealed = settings.GetText("token");
    EXPECT_EQ(sealed.find("secret"), std::string::npos);
    ProtectedSettings::Reopen();
    EXPECT_EQ(ProtectedSettings::Player().GetText("token"), "secret");

    struct stat facts {};
    ASSERT_EQ(stat((folder.Path() + "/device.key").c_str(), &facts), 0);
    EXPECT_EQ(facts.st_mode & 0777, 0600u);

    LogCapture log;
    settings.SetText("other", sealed);  // sealed for another key
    EXPECT_EQ(ProtectedSettings::Player().GetText("other", "none"), "none");
    sealed[sealed.size() / 2] ^= 1;
    settings.SetText("token", sealed);
    EXPECT_EQ(ProtectedSettings::Player().GetText("token", "none"), "none");
    EXPECT_FALSE(log.Contains("secret"));
}

TEST(ProtectedSettings, OutliveAKeyThatCannotBeRead) {
    TemporaryPlayerFolder folder;
    const std::string key = folder.Path() + "/device.key";
    ProtectedSettings::Player().SetText("token", "secret");
    Files::Move(key, key + ".away");
    Files::CreateFolder(key);  // something is there, but no key can be read
    ProtectedSettings::Reopen();
    EXPECT_FALSE(ProtectedSettings::Player().IsKept());
    ProtectedSettings::Player().SetText("token", "of a new guest");

    Files::Delete(key);
    Files::Move(key + ".away", key);
    ProtectedSettings::Reopen();
    EXPECT_EQ(ProtectedSettings::Player().GetText("token"), "secret");
}

TEST(Files, AreWrittenWholeAndFoundAgain) {
    TemporaryPlayerFolder folder;
    std::string path = folder.Path() + "/deep/er/file";
    EXPECT_FALSE(Files::Read(path));
    EXPECT_TRUE(Files::Write(path, "one"));
    EXPECT_TRUE(Files::Write(path, "two"));
    EXPECT_TRUE(Files::Append(path, "!"));
    EXPECT_EQ(Files::Read(path), "two!");
    EXPECT_TRUE(Files::Move(path, folder.Path() + "/a"));
    EXPECT_TRUE(Files::Write(path, ""));
    EXPECT_EQ(Files::List(folder.Path()), (std::vector<std::string>{"a", "deep/er/file"}));
    EXPECT_GT(Files::FreeSpace(folder.Path() + "/not/yet"), 0u);
    EXPECT_TRUE(Files::Delete(folder.Path() + "/deep"));
    EXPECT_FALSE(Files::Exists(path));

    LogCapture log;
    EXPECT_FALSE(Files::Read(folder.Path() + "/a", 2));
    EXPECT_FALSE(Files::Read(folder.Path()));
    EXPECT_FALSE(Files::Write(folder.Path() + "/a/b", "x"));
    EXPECT_EQ(log.Count(LogLevel::Warning), 3);
}

TEST(GameFiles, AreThoseBuiltWithTheGameThenThoseThatCameLater) {
    TemporaryPlayerFolder folder;
    const std::string before = Files::GameFolder();
    Files::SetGameFolder(folder.Path());
    Files::Write(folder.Path() + "/courses/brook.xml", "built");

    auto pack = std::make_shared<std::string>("later");
    GameFiles::Add("land", {{{"courses/brook.xml", *pack}, {"courses/dune.xml", *pack}}, pack});
    EXPECT_EQ(GameFiles::Read("courses/brook.xml"), "built");
    EXPECT_EQ(GameFiles::Read("courses/dune.xml"), "later");
    GameFiles::Remove("land");
    EXPECT_FALSE(GameFiles::Exists("courses/dune.xml"));
    EXPECT_EQ(pack.use_count(), 1);

    Files::Write(folder.Path() + "/lands/courses/dune.xml", "unpacked");
    EXPECT_FALSE(GameFiles::IsBuiltIn("courses/dune.xml"));
    GameFiles::AddFolder(folder.Path() + "/lands");
    EXPECT_TRUE(GameFiles::IsBuiltIn("courses/dune.xml"));
    EXPECT_EQ(GameFiles::Read("courses/dune.xml"), "unpacked");
    GameFiles::ForgetAll();
    EXPECT_FALSE(GameFiles::Exists("courses/dune.xml"));
    Files::SetGameFolder(before);
}

TEST(Files, StayInTheirFolder) {
    EXPECT_EQ(Files::Inside("/data", "packs/a..b"), "/data/packs/a..b");
    EXPECT_EQ(Files::Inside("/data", "packs/../x"), "/data/x");
    for (std::string_view outside : {std::string_view("../x"), {"/etc/passwd"}, {"a/../../x"}, {""}, {"."}, {"a\0b", 3}})
        EXPECT_FALSE(Files::Inside("/data", outside)) << outside;
}

}  // namespace
