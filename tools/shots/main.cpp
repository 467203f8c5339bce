// Records the shots that bots play: record_shots <built assets> <folder for the records> <hole's number>...
//
// Bots of every difficulty play what is known of the hole, with the game's own ball. What no longer leads into the cup is thrown away, and
// they learn what is missing. tools/record_shots.sh does it for all courses.
#include <cstdio>
#include <cstdlib>
#include <fstream>

#include "bots/MonkeyAcademy.h"
#include "bots/ShotText.h"
#include "config/BuiltInConfiguration.h"
#include "config/ConfigurationHandlers.h"
#include "content/packs/PackFiles.h"
#include "core/scene/MonoEventsEngine.h"
#include "engine/canvas/CanvasAssets.h"
#include "engine/data/Log.h"
#include "engine/objects/Layout.h"
#include "engine/objects/World.h"
#include "engine/storage/Files.h"
#include "engine/time/Clocks.h"
#include "gameplay/course/CourseLayers.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/hazards/MovingObject.h"
#include "gameplay/state/MatchTime.h"

namespace {

constexpr double LongestLesson = 40 * 60;  // seconds in the game, for one difficulty

/// The courses and the ball, without anything that is seen or heard.
class Training {
public:
    explicit Training(const std::string& assets) {
        Files::SetGameFolder(assets);
        UseBuiltInConfiguration();
        CourseLayers::Define();
        CanvasAssets::Load();
        for (const char* folder : {"/data", "/graphs"}) Assets::LoadFolder(assets + folder);
        for (const char* folder : {"/objects", "/scenes", "/courses"}) Layout::AddFolder(assets + folder);
        PackFiles::AddUnpackedCourses();

        SceneObject& match = SceneObject::Create("Match");
        match.KeepAcrossScenes();
        match.Add<MonoEventsEngine>();
        stage = &match.Add<StageManager>();
        obstacles = &match.Add<MovingOBJManager>();
        clock.StartTime();
        obstacles->OnMatchStart(clock);
    }

    Hole& Load(const HoleConfig& hole) {
        stage->Load(hole.EnvironemntId, {hole.ID});
        for (int frames = 0; !stage->HoleLoaded && frames < 600; frames++) RunStep();
        if (!stage->CurrentHole()) throw std::runtime_error("there is no course for hole " + std::to_string(hole.ID));
        return *stage->CurrentHole();
    }

    /// Lets an academy of that kind do its work.
    void Run(Hole& hole, MonkeyDatabaseByHole& records, BotLevel difficulty, MonkeyMode mode) {
        SceneObject& object = SceneObject::Create("Academy", &hole.Object());
        MonkeyAcademy& academy = object.Add<MonkeyAcademy>();
        academy.mode = mode;
        academy.difficulty = difficulty;
        academy.databaseByHole = &records;
        academy.monkeysAtOnce = 24;
        academy.recordsWanted = 3;
        RunStep();
        for (double passed = 0; !academy.IsDone() && passed < LongestLesson; passed += FrameTime::FixedStep()) RunStep();
        object.DestroyNow();
        RunStep();
    }

private:
    void RunStep() {
        clocks.Advance(FrameTime::FixedStep());
        world.RunFrame();
    }

    ManualClocks clocks;
    World world;
    Ref<StageManager> stage;
    Ref<MovingOBJManager> obstacles;
    MatchTime clock;
};

/// Plays every record; those that fail are thrown away.
void Test(Training& training, Hole& hole, MonkeyDatabaseByHole& records, BotLevel level) {
    // What just passes an obstacle once need not do so again.
    const int tests = hole.Object().GetInChildren<MovingElementTrigger>() ? 3 : 1;
    MonkeyDatabase& database = records.MakeDatabase(level);
    for (int test = 0; test < tests; test++) {
        database.ChangeStatus(MonkeyRecordStatus::Tested, MonkeyRecordStatus::NotTested);
        training.Run(hole, records, level, MonkeyMode::Testing);
        database.RemoveByStatus(MonkeyRecordStatus::Discarded);
        database.RemoveByStatus(MonkeyRecordStatus::NotTested);
    }
}

std::string LearnShootout(Training& training, Hole& hole, const std::string& name) {
    if (MonkeyDatabaseByHole* old = MonkeyDatabaseByHoleList::OfHole(hole.ObjectName())) Assets::Unload(*old);
    auto& records = Assets::Create<MonkeyDatabaseShootout>(name);
    for (MonkeyMode mode : {MonkeyMode::Learning, MonkeyMode::Testing}) training.Run(hole, records, BotLevel::easy, mode);
    auto& all = records.AllMonkeyRecordShootoutsList();
    std::erase_if(all, [](const MonkeyRecordShootout& entry) { return entry.record.Status != MonkeyRecordStatus::Tested; });
    std::printf("%s: %zu shots\n", hole.ObjectName().c_str(), all.size());
    return "  <MonkeyDatabaseShootout name=\"" + name + "\" shots=\"\n" + ShotText::Write(all) + "\"/>\n";
}

/// Keeps what still holds, and learns what is missing.
std::string Learn(Training& training, const HoleConfig& config) {
    Hole& hole = training.Load(config);
    const std::string name = "MonkeyDatabaseByHole_" + hole.ObjectName();
    if (hole.IsShootout()) return LearnShootout(training, hole, name);
    MonkeyDatabaseByHole* known = MonkeyDatabaseByHoleList::OfHole(hole.ObjectName());
    MonkeyDatabaseByHole& records = known ? *known : Assets::Create<MonkeyDatabaseByHole>(name);
    std::string text = "  <MonkeyDatabaseByHole name=\"" + name + "\"";
    for (BotLevel level : {BotLevel::easy, BotLevel::medium, BotLevel::hard}) {
        records.GetDatabaseByDifficulty(level);  // reads what was written
        MonkeyDatabase& database = records.MakeDatabase(level);
        const int before = database.RecordsCount();
        Test(training, hole, records, level);
        const int kept = database.RecordsCount();
        training.Run(hole, records, level, MonkeyMode::Learning);
        if (database.RecordsCount() > kept) Test(training, hole, records, level);
        std::printf("%s %s: %d of %d ways hold, %d now;", hole.ObjectName().c_str(), Name(level).c_str(), kept, before,
                    database.RecordsCount());
        for (int strokes = 1; strokes <= hole.Par() + 3; strokes++) std::printf(" %d", database.GetRecordsCountByShotsCount(strokes));
        std::printf("\n");
        std::fflush(stdout);
        text += "\n    " + Name(level) + "=\"\n" + ShotText::Write(database.Records()) + "\"";
    }
    return text + "/>\n";
}

}  // namespace

int main(int count, char** words) {
    if (count < 4) {
        std::fputs("record_shots <built assets> <folder for the records> <hole's number>...\n", stderr);
        return 2;
    }
    try {
        Training training(words[1]);
        for (int i = 3; i < count; i++) {
            const HoleConfig* hole = ConfigurationHandlers::Current().HolesConfigs->GetHoleConfig(std::atoi(words[i]));
            if (!hole) throw std::runtime_error(std::string("there is no hole ") + words[i]);
            const std::string text = Learn(training, *hole);
            std::ofstream file(words[2] + ("/" + hole->HoleTemplateName) + ".xml");
            file << "<!-- Made by tools/record_shots.sh. -->\n<assets>\n" << text << "</assets>\n";
            if (!file.flush()) throw std::runtime_error("can't write the records");
        }
        // The engine's parts end in an order of their own; nothing here is worth waiting for.
        std::fflush(stdout);
        std::_Exit(0);
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "record_shots: %s\n", fault.what());
        return 1;
    }
}
