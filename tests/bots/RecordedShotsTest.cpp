// The recorded shots lead where they say, with today's courses, clubs and ball. When they don't: tools/record_shots.sh
#include "bots/MonkeyAcademy.h"
#include "engine/canvas/CanvasAssets.h"
#include "engine/math/Random.h"
#include "gameplay/course/CourseWorld.h"
#include "gameplay/hazards/MovingObject.h"
#include "gameplay/state/MatchTime.h"

namespace {

/// Plays some of a hole's records again.
struct Retest : CourseWorld {
    Retest() {
        CanvasAssets::Load();
        obstacles = &stage->Object().Add<MovingOBJManager>();
        clock.StartTime();
        obstacles->OnMatchStart(clock);
    }
    void Play(Hole& hole, MonkeyDatabaseByHole& records, BotLevel level) {
        SceneObject& object = SceneObject::Create("Academy", &hole.Object());
        MonkeyAcademy& academy = object.Add<MonkeyAcademy>();
        academy.mode = MonkeyMode::Testing;
        academy.difficulty = level;
        academy.databaseByHole = &records;
        RunFrame();
        for (double seconds = 0; !academy.IsDone() && seconds < 600; seconds += FrameTime::FixedStep()) RunFrame(FrameTime::FixedStep());
        EXPECT_TRUE(academy.IsDone());
        object.DestroyNow();
    }
    Ref<MovingOBJManager> obstacles;
    MatchTime clock;
};

/// The ways that didn't end in the cup, by start position and the first shot's force.
std::string LostWays(const MonkeyDatabase& known) {
    std::string lost;
    for (const MonkeyRecord& record : known.Records())
        if (record.Status != MonkeyRecordStatus::Tested)
            lost += "from " + std::to_string(record.SpawnPointId) + " with force " + std::to_string(record.Path.shots.front().Force) + "; ";
    return lost;
}

/// A hole of matches, whose course there is.
bool IsPlayedByBots(const HoleConfig& hole) {
    return hole.Difficulty > 0 && hole.HoleTemplateName.find("luckyshot") == std::string::npos &&
           hole.HoleTemplateName.find("shootout") == std::string::npos;
}

}  // namespace

/// Something that moves may catch one now and then, so a few may fail; a changed course loses nearly all.
TEST(RecordedShots, StillLeadIntoTheCup) {
    constexpr int sample = 4, mostFailures = 4;  // of each level, and of all three together
    std::vector<std::pair<int, int>> holes;
    {
        CourseWorld sheets;
        for (const HoleConfig* hole : ConfigurationHandlers::Current().HolesConfigs->GetHoleConfigs())
            if (IsPlayedByBots(*hole)) holes.emplace_back(hole->EnvironemntId, hole->ID);
    }
    ASSERT_GE(holes.size(), 10u);
    for (auto [land, id] : holes) {
        SCOPED_TRACE(id);
        Retest world;
        Hole& hole = world.Load(land, {id});
        MonkeyDatabaseByHole* records = MonkeyDatabaseByHoleList::OfHole(hole.ObjectName());
        ASSERT_NE(records, nullptr);
        int found = 0;
        std::string lost;
        for (BotLevel level : {BotLevel::easy, BotLevel::medium, BotLevel::hard}) {
            MonkeyDatabase* known = records->GetDatabaseByDifficulty(level);
            ASSERT_NE(known, nullptr);
            ASSERT_GE(known->RecordsCount(), 30);
            while (known->RecordsCount() > sample) known->RemoveRecord(Random::Shared().Whole(0, known->RecordsCount()));
            known->ChangeStatus(MonkeyRecordStatus::Tested, MonkeyRecordStatus::NotTested);
            world.Play(hole, *records, level);
            found += known->GetRecordsCountByStatus(MonkeyRecordStatus::Tested);
            lost += LostWays(*known);
        }
        EXPECT_GE(found, 3 * sample - mostFailures) << lost;
    }
}

TEST(RecordedShots, ShootoutsEndWhereTheyDid) {
    Retest world;
    Hole& hole = world.Load(1, {4001});
    auto* records = dynamic_cast<MonkeyDatabaseShootout*>(MonkeyDatabaseByHoleList::OfHole(hole.ObjectName()));
    ASSERT_NE(records, nullptr);
    auto& all = records->AllMonkeyRecordShootoutsList();
    ASSERT_GE(all.size(), 30u);
    for (MonkeyRecordShootout& entry : all) entry.record.Status = MonkeyRecordStatus::NotTested;
    world.Play(hole, *records, BotLevel::easy);
    for (const MonkeyRecordShootout& entry : all) EXPECT_EQ(entry.record.Status, MonkeyRecordStatus::Tested);
}

TEST(RecordedShots, EveryCourseHasThemForEveryStartAndLevel) {
    CourseWorld world;
    for (const HoleConfig* hole : ConfigurationHandlers::Current().HolesConfigs->GetHoleConfigs()) {
        if (!IsPlayedByBots(*hole) && hole->HoleTemplateName.find("shootout") == std::string::npos) continue;
        SCOPED_TRACE(hole->HoleTemplateName);
        MonkeyDatabaseByHole* records = MonkeyDatabaseByHoleList::OfHole(hole->HoleTemplateName);
        ASSERT_NE(records, nullptr);
        if (dynamic_cast<MonkeyDatabaseShootout*>(records)) continue;
        for (BotLevel level : {BotLevel::easy, BotLevel::medium, BotLevel::hard}) {
            MonkeyDatabase* database = records->GetDatabaseByDifficulty(level);
            ASSERT_NE(database, nullptr);
            for (int spawnPoint = 1; spawnPoint <= 6; spawnPoint++)
                for (int strokes = hole->Par + 1; strokes <= hole->Par + 2; strokes++)
                    EXPECT_TRUE(std::ranges::any_of(database->Records(),
                                                    [&](const MonkeyRecord& record) {
                                                        return record.SpawnPointId == spawnPoint && record.Path.ShotsCount() == strokes;
                                                    }))
                        << Name(level) << " " << spawnPoint << " " << strokes;
        }
    }
}
