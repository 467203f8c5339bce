#include "bots/MonkeyAcademy.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/objects/Layout.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/state/MatchState.h"

REGISTER(MonkeyAcademy) {
    FIELDS(mode, difficulty, monkeysAtOnce, snapPositionOnShoot, participant, databaseByHole, recordsWanted, patience);
}

namespace {

constexpr int SpawnPoints = 6, ClubLevels = 5;
constexpr int MostBesidePar = 3;
/// Bands of distances from the flag; a shootout needs shots in all of them.
constexpr float Bands[] = {0.5f, 1.5f, 3, 6, 100};

int BandOf(float distance) {
    return static_cast<int>(std::ranges::find_if(Bands, [=](float end) { return distance < end; }) - std::begin(Bands));
}

}  // namespace

void MonkeyAcademy::OnStart() {
    if (MatchState::Instance()) return Object().Destroy();
    hole = GetInParents<Hole>();
    Expect(static_cast<bool>(hole) && static_cast<bool>(databaseByHole), "an academy needs a hole and a place for its records");
    if (mode == MonkeyMode::Testing && IsShootout()) CurrentShootout().SetDiscardedAsNotTested();
    if (!IsShootout()) recordsKnown = CurrentDatabase().RecordsCount();
}

bool MonkeyAcademy::IsShootout() const {
    return hole->IsShootout();
}
MonkeyDatabase& MonkeyAcademy::CurrentDatabase() const {
    MonkeyDatabase* database = databaseByHole->GetDatabaseByDifficulty(difficulty);
    return database ? *database : databaseByHole->MakeDatabase(difficulty);
}
MonkeyDatabaseShootout& MonkeyAcademy::CurrentShootout() const {
    auto* shootout = dynamic_cast<MonkeyDatabaseShootout*>(databaseByHole.Get());
    Expect(shootout != nullptr, "a shootout's records go into a MonkeyDatabaseShootout");
    return *shootout;
}

void MonkeyAcademy::OnFrame() {
    for (const Ref<MonkeyAgent>& agent : std::exchange(ended, {}))
        if (agent) agent->Object().Destroy();
    if (!hole) return;
    secondsWithoutNews += FrameTime::Delta();
    // One a frame, so that they don't all think at the same time.
    if (RunningMonkeys() < monkeysAtOnce) mode == MonkeyMode::Learning ? TeachNext() : TestNext();
}

bool MonkeyAcademy::IsDone() const {
    if (!hole) return false;
    if (mode == MonkeyMode::Learning) return secondsWithoutNews > patience || NeediestSpawnPoint() < 0;
    const int count =
        IsShootout() ? static_cast<int>(CurrentShootout().AllMonkeyRecordShootoutsList().size()) : CurrentDatabase().RecordsCount();
    return agents.empty() && test_currentIndex >= count;
}

MonkeyAgent& MonkeyAcademy::CreateMonkey(int spawnPoint) {
    SceneObject* object = Layout::Create(participant, &Object());
    Expect(object != nullptr, "the participants' layout is missing");
    object->name = "Monkey";
    auto* agent = object->Get<MonkeyAgent>();
    auto* player = object->Get<GolfPlayer>();
    Expect(agent && player, "a participant without a bot agent");
    player->StartPositionID = spawnPoint;
    player->Looks().OptimizeForEditor();
    agent->Mode = mode;
    agent->Type = difficulty;
    agent->SnapPositionOnShoot = snapPositionOnShoot;
    // A test waits for the very moment; in a match a bot loses its patience.
    if (mode == MonkeyMode::Testing) agent->additionalObstaclesThresholdSpeed = 0;
    agent->ShootoutCompleted.Add(this, &MonkeyAcademy::On_Monkey_ShootoutCompleted);
    agents.push_back({agent});
    return *agent;
}

// --- Learning ---

int MonkeyAcademy::NeediestSpawnPoint() const {
    int neediest = -1, fewest = 0;
    for (int spawnPoint = 0; spawnPoint < SpawnPoints; spawnPoint++) {
        int missing = 0, known = 0;
        if (IsShootout()) {
            std::vector<int> byBand(std::size(Bands));
            for (const MonkeyRecordShootout& entry : CurrentShootout().AllMonkeyRecordShootoutsList())
                if (entry.record.SpawnPointId == spawnPoint + 1)
                    byBand[static_cast<size_t>(std::min<int>(BandOf(entry.flagDist), std::size(Bands) - 1))]++;
            for (int count : byBand) {
                missing += std::max(0, recordsWanted - count);
                known += count;
            }
        } else {
            for (int strokes = std::max(1, hole->Par() - MostBesidePar); strokes <= hole->Par() + MostBesidePar; strokes++) {
                const auto count = std::ranges::count_if(CurrentDatabase().Records(), [&](const MonkeyRecord& record) {
                    return record.SpawnPointId == spawnPoint + 1 && record.Path.ShotsCount() == strokes;
                });
                missing += std::max(0, recordsWanted - static_cast<int>(count));
                known += static_cast<int>(count);
            }
        }
        if (missing > 0 && (neediest < 0 || known < fewest)) {
            neediest = spawnPoint;
            fewest = known;
        }
    }
    return neediest;
}

void MonkeyAcademy::TeachNext() {
    if (NeediestSpawnPoint() < 0) return;
    MonkeyAgent& agent = CreateMonkey(hole->GetRandomSpawnPoint()->Number() - 1);
    agent.DiscardedFromLearning.Add(this, &MonkeyAcademy::On_Monkey_DiscardedFromLearning);
    if (IsShootout())
        agent.RecordShootout.statsPower = Random::Shared().Whole(0, ClubLevels);
    else
        agent.Database = &CurrentDatabase();
    agent.Begin();
}

void MonkeyAcademy::On_Monkey_DiscardedFromLearning(MonkeyAgent* agent) {
    // What is known often enough isn't kept again.
    MonkeyDatabase& database = CurrentDatabase();
    if (database.RecordsCount() > recordsKnown) {
        const MonkeyRecord& last = database.Records().back();
        const auto alike = std::ranges::count_if(database.Records(), [&](const MonkeyRecord& record) {
            return record.SpawnPointId == last.SpawnPointId && record.Path.ShotsCount() == last.Path.ShotsCount();
        });
        if (alike > recordsWanted)
            database.RemoveRecord(database.RecordsCount() - 1);
        else
            secondsWithoutNews = 0;
        recordsKnown = database.RecordsCount();
    }
    End(agent);
}

// --- Testing ---

void MonkeyAcademy::TestNext() {
    if (IsShootout()) {
        std::vector<MonkeyRecordShootout>& all = CurrentShootout().AllMonkeyRecordShootoutsList();
        while (test_currentIndex < static_cast<int>(all.size()) &&
               all[static_cast<size_t>(test_currentIndex)].record.Status != MonkeyRecordStatus::NotTested)
            test_currentIndex++;
        if (test_currentIndex >= static_cast<int>(all.size())) return;
        const MonkeyRecordShootout entry = all[static_cast<size_t>(test_currentIndex)];
        MonkeyAgent& agent = CreateMonkey(entry.record.SpawnPointId - 1);
        agents.back().record = test_currentIndex++;
        agent.RecordShootout = entry;
        agent.Record = entry.record;
        agent.Record->Path.Init();
        return agent.Begin();
    }
    MonkeyDatabase& database = CurrentDatabase();
    while (test_currentIndex < database.RecordsCount() &&
           database.GetRecordByIndex(test_currentIndex)->Status != MonkeyRecordStatus::NotTested)
        test_currentIndex++;
    const MonkeyRecord* record = database.GetRecordByIndex(test_currentIndex);
    if (!record) return;
    MonkeyAgent& agent = CreateMonkey(record->SpawnPointId - 1);
    agents.back().record = test_currentIndex++;
    agent.Record = *record;
    agent.Record->Path.Init();
    agent.HoleReached.Add(this, &MonkeyAcademy::On_Monkey_HoleReached);
    agent.DiscardedFromTesting.Add(this, &MonkeyAcademy::On_Monkey_DiscardedFromTesting);
    agent.Begin();
}

int MonkeyAcademy::RecordOf(const MonkeyAgent* agent) const {
    auto student = std::ranges::find_if(agents, [&](const Student& other) { return other.agent.Get() == agent; });
    return student == agents.end() ? -1 : student->record;
}

void MonkeyAcademy::On_Monkey_HoleReached(MonkeyAgent* agent) {
    SetStatus(agent, MonkeyRecordStatus::Tested);
}
void MonkeyAcademy::On_Monkey_DiscardedFromTesting(MonkeyAgent* agent) {
    SetStatus(agent, MonkeyRecordStatus::Discarded);
}

void MonkeyAcademy::SetStatus(MonkeyAgent* agent, MonkeyRecordStatus status) {
    if (MonkeyRecord* record = CurrentDatabase().GetRecordByIndex(RecordOf(agent))) {
        record->Status = status;
        if (status == MonkeyRecordStatus::Tested) record->Path = agent->Record->Path;  // with the shots that it needed besides
        record->SetName();
    }
    End(agent);
}

void MonkeyAcademy::On_Monkey_ShootoutCompleted(MonkeyAgent* agent, const MonkeyRecordShootout& shot) {
    std::vector<MonkeyRecordShootout>& all = CurrentShootout().AllMonkeyRecordShootoutsList();
    if (mode == MonkeyMode::Learning) {
        MonkeyRecordShootout learned = shot;
        learned.record.SpawnPointId = agent->GetGolfPlayer().StartPositionID + 1;
        learned.record.HoleSceneName = hole->ObjectName();
        const auto alike = std::ranges::count_if(all, [&](const MonkeyRecordShootout& entry) {
            return entry.record.SpawnPointId == learned.record.SpawnPointId && BandOf(entry.flagDist) == BandOf(learned.flagDist);
        });
        if (alike < recordsWanted) {
            all.push_back(std::move(learned));
            secondsWithoutNews = 0;
        }
    } else if (const int place = RecordOf(agent); place >= 0) {
        constexpr float mostError = 0.05f;
        const float error = Vector3::Distance(agent->GetGolfPlayer().BallRigidbody().Position(), shot.finalPos);
        MonkeyRecord& record = all[static_cast<size_t>(place)].record;
        record.Status = error < mostError ? MonkeyRecordStatus::Tested : MonkeyRecordStatus::Discarded;
        if (error >= mostError) Log::Error("Discarded shootoutRecord {} shootoutCompleted with error {}", record.Id, error);
    }
    CurrentShootout().SetupRecords();
    End(agent);
}

/// Its ball may still be in the middle of a physics step: it goes with the next frame.
void MonkeyAcademy::End(MonkeyAgent* agent) {
    std::erase_if(agents, [&](const Student& student) { return student.agent.Get() == agent; });
    ended.emplace_back(agent);
}
