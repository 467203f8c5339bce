// Which recorded way a bot takes.
#include <gmock/gmock.h>

#include <map>

#include "bots/MonkeyDatabase.h"
#include "bots/ShotText.h"
#include "engine/math/Random.h"

namespace {

/// A record of so many shots from a spawn point; the last one may be a mere touch.
MonkeyRecord Way(int spawnPoint, int shots, float lastForce = 0.5f) {
    MonkeyRecord record{.SpawnPointId = spawnPoint};
    for (int i = 0; i < shots; i++) record.Path.AddShot({.Direction = Vector3::forward, .Force = i + 1 == shots ? lastForce : 0.5f});
    return record;
}

MonkeyDatabase Database(std::initializer_list<MonkeyRecord> records) {
    MonkeyDatabase database;
    for (const MonkeyRecord& record : records) database.AddRecord(record);
    database.SetupRecords();
    return database;
}

}  // namespace

TEST(RecordChoice, FollowsTheChances) {
    MonkeyDatabase database = Database({Way(1, 3), Way(1, 4), Way(1, 5), Way(2, 4)});
    const std::vector<BotCalibration> calibrations = {{-1, 0.2f}, {1, 0.3f}, {0, 0.5f}};
    std::map<int, int> drawn;
    constexpr int draws = 20000;
    for (int i = 0; i < draws; i++) {
        const MonkeyRecord* record = database.GetRandomRecord(0, 4, calibrations);
        ASSERT_NE(record, nullptr);
        ASSERT_EQ(record->SpawnPointId, 1);
        drawn[record->Path.ShotsCount()]++;
    }
    EXPECT_NEAR(drawn[3], 0.2 * draws, 300);
    EXPECT_NEAR(drawn[4], 0.5 * draws, 300);
    EXPECT_NEAR(drawn[5], 0.3 * draws, 300);
}

TEST(RecordChoice, TakesTheNextLongerWayAndNeverAShorterOne) {
    MonkeyDatabase database = Database({Way(1, 3), Way(1, 6), Way(1, 7, 0.11f)});
    for (int i = 0; i < 200; i++) EXPECT_EQ(database.GetRandomRecord(0, 4, {{0, 1}})->CountedShots(), 6);
    EXPECT_EQ(database.GetRandomRecord(3, 4, {{0, 1}}), nullptr);   // nobody recorded that spawn point
    EXPECT_NE(database.GetRandomRecord(0, 20, {{0, 1}}), nullptr);  // any way is better than none
}

TEST(RecordChoice, EditingNumbersTheRecordsAnew) {
    MonkeyDatabase database = Database({Way(1, 3), Way(2, 5), Way(1, 4)});
    database.RenameScene("SceneA");
    database.RemoveRecord(0);
    EXPECT_EQ(database.GetRecordByIndex(0)->name, "Record000_SceneA_SP02_005Shots\t \t[NOT TESTED]");
    EXPECT_EQ(database.GetRecordByIndex(1)->Id, 1);
    database.ClearAboveShotsCount(4);
    EXPECT_EQ(database.RecordsCount(), 1);
    EXPECT_EQ(database.GetRecordByIndex(1), nullptr);
}

TEST(ShotText, ReadsWhatItWrote) {
    MonkeyRecord record = Way(3, 0);
    record.Path.AddShot({.Position = {1.5f, 0.1f, -20}, .Direction = Vector3::forward, .Force = 0.62f});
    record.Path.AddShot({.Position = {0.25f, 0.1f, 3},
                         .Direction = -Vector3::right,
                         .Force = 0.05f,
                         .MovingElementTriggerData = {.TriggerId = 2, .MovingObstacleDataArray = {{0, 0.41f, true}, {1, 0.9f, false}}}});
    const std::string text = ShotText::Write(std::vector{record});
    EXPECT_EQ(text, "3 1.5,0.1,-20,0,0.62 0.25,0.1,3,-90,0.05/2,0,0.41,1,1,0.9,0;\n");
    const std::vector<MonkeyRecord> read = ShotText::Read(text + "4 nonsense; 5 1,2,3; ;", "test");
    ASSERT_EQ(read.size(), 1u);
    EXPECT_EQ(ShotText::Write(read), text);
    EXPECT_EQ(read.front().Path.OriginalShotsCount, 2);
}
