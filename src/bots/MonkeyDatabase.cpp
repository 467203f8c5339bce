#include "bots/MonkeyDatabase.h"

#include <algorithm>
#include <cmath>

#include "bots/ShotText.h"
#include "config/ConfigurationHandlers.h"
#include "config/handlers/ShootoutRingsHandler.h"
#include "engine/data/Log.h"
#include "engine/data/Utf8.h"
#include "engine/math/Random.h"
#include "engine/objects/TypeInfo.h"

REGISTER(MonkeyDatabaseByHole) {
    FIELDS(easy, medium, hard);
}
REGISTER(MonkeyDatabaseShootout, MonkeyDatabaseByHole) {
    FIELDS(shots);
}

namespace {

constexpr std::string_view NamePrefix = "MonkeyDatabaseByHole_";

template <typename T>
T* Pick(const std::vector<T*>& list) {
    return list.empty() ? nullptr : list[static_cast<size_t>(Random::Shared().Whole(0, static_cast<int>(list.size())))];
}

}  // namespace

// One difficulty

MonkeyRecord* MonkeyDatabase::GetRecordByIndex(int index) {
    return index >= 0 && index < RecordsCount() ? &records[static_cast<size_t>(index)] : nullptr;
}

MonkeyRecord* MonkeyDatabase::GetRandomRecord() {
    return GetRecordByIndex(records.empty() ? -1 : Random::Shared().Whole(0, RecordsCount()));
}

MonkeyRecord* MonkeyDatabase::GetRandomRecord(int startPosition, int par, const std::vector<BotCalibration>& calibrations) {
    std::vector<MonkeyRecord*> here;
    for (MonkeyRecord& record : records)
        if (record.SpawnPointId == startPosition + 1) here.push_back(&record);

    constexpr int tries = 10, mostStrokesBeside = 5;
    constexpr float greatestDraw = 0.99f;
    for (int i = 0; i < tries && !here.empty(); i++) {
        const float drawn = std::min(Random::Shared().Fraction(), greatestDraw);
        float sum = 0;
        auto picked =
            std::ranges::find_if(calibrations, [&](const BotCalibration& calibration) { return drawn < (sum += calibration.Rate); });
        if (picked == calibrations.end()) continue;
        for (int beside = 0; beside <= mostStrokesBeside; beside++) {
            std::vector<MonkeyRecord*> fitting;
            for (MonkeyRecord* record : here)
                if (record->CountedShots() == par + picked->DistanceFromPar + beside) fitting.push_back(record);
            if (MonkeyRecord* found = Pick(fitting)) return found;
        }
    }
    return Pick(here);
}

template <typename Condition>
void MonkeyDatabase::RemoveWhere(Condition condition) {
    std::erase_if(records, condition);
    SetupRecords();
}

void MonkeyDatabase::RemoveRecord(int index) {
    RemoveWhere([&](const MonkeyRecord& record) { return &record - records.data() == index; });
}
void MonkeyDatabase::ClearAboveShotsCount(int count) {
    RemoveWhere([&](const MonkeyRecord& record) { return record.Path.ShotsCount() > count; });
}
void MonkeyDatabase::ClearBelowShotsCount(int count) {
    RemoveWhere([&](const MonkeyRecord& record) { return record.Path.ShotsCount() < count; });
}
void MonkeyDatabase::FilterBySpawnPointId(int id) {
    RemoveWhere([&](const MonkeyRecord& record) { return record.SpawnPointId != id; });
}
void MonkeyDatabase::RemoveByStatus(MonkeyRecordStatus status) {
    RemoveWhere([&](const MonkeyRecord& record) { return record.Status == status; });
}
void MonkeyDatabase::FilterRecordsByStatusAndShotsCount(MonkeyRecordStatus status, int count) {
    std::erase_if(records, [&](const MonkeyRecord& record) { return record.Status == status && record.Path.ShotsCount() == count; });
}
void MonkeyDatabase::ChangeStatus(MonkeyRecordStatus from, MonkeyRecordStatus to) {
    for (MonkeyRecord& record : records)
        if (record.Status == from) record.Status = to;
    SetupRecords();
}
void MonkeyDatabase::RenameScene(const std::string& name) {
    for (MonkeyRecord& record : records) record.HoleSceneName = name;
    SetupRecords();
}

int MonkeyDatabase::GetRecordsCountByStatus(MonkeyRecordStatus status) const {
    return static_cast<int>(std::ranges::count(records, status, &MonkeyRecord::Status));
}
int MonkeyDatabase::GetRecordsCountByShotsCount(int count) const {
    return static_cast<int>(std::ranges::count_if(records, [&](const MonkeyRecord& record) { return record.Path.ShotsCount() == count; }));
}
int MonkeyDatabase::GetRecordsCountByStatusAndShotsCount(MonkeyRecordStatus status, int count) const {
    return static_cast<int>(std::ranges::count_if(
        records, [&](const MonkeyRecord& record) { return record.Status == status && record.Path.ShotsCount() == count; }));
}

void MonkeyDatabase::SetupRecords() {
    for (size_t i = 0; i < records.size(); i++) {
        records[i].Id = static_cast<int>(i);
        records[i].SetName();
    }
}

// One hole

std::string MonkeyDatabaseByHole::SceneName() const {
    return name.starts_with(NamePrefix) ? name.substr(NamePrefix.size()) : name;
}

MonkeyDatabase& MonkeyDatabaseByHole::MakeDatabase(BotLevel level) {
    MonkeyDatabase& database = databases[level];
    database.Type = level;
    return database;
}

MonkeyDatabase* MonkeyDatabaseByHole::GetDatabaseByDifficulty(BotLevel level) {
    if (auto read = databases.find(level); read != databases.end()) return &read->second;
    const std::string* text = level == BotLevel::easy     ? &easy
                              : level == BotLevel::medium ? &medium
                              : level == BotLevel::hard   ? &hard
                                                          : nullptr;
    if (!text || text->empty()) return nullptr;
    MonkeyDatabase& database = MakeDatabase(level);
    for (MonkeyRecord& record : ShotText::Read(*text, name)) database.AddRecord(std::move(record));
    database.RenameScene(SceneName());
    return &database;
}

// A shootout

std::vector<MonkeyRecordShootout>& MonkeyDatabaseShootout::AllMonkeyRecordShootoutsList() {
    if (!isRead) {
        isRead = true;
        list = ShotText::ReadShootouts(shots, name);
        for (MonkeyRecordShootout& entry : list) entry.record.HoleSceneName = SceneName();
        SetupRecords();
    }
    return list;
}

void MonkeyDatabaseShootout::SetupRecords() {
    for (size_t i = 0; i < list.size(); i++) {
        list[i].record.Id = static_cast<int>(i);
        list[i].record.SetName();
    }
}

MonkeyRecordShootout* MonkeyDatabaseShootout::GetRecordByIndex(int index) {
    for (MonkeyRecordShootout& entry : AllMonkeyRecordShootoutsList())
        if (entry.record.Id == index) return &entry;
    return nullptr;
}

void MonkeyDatabaseShootout::SetDiscardedAsNotTested() {
    for (MonkeyRecordShootout* entry : GetRecordByStatus(MonkeyRecordStatus::Discarded))
        entry->record.Status = MonkeyRecordStatus::NotTested;
    SetupRecords();
}

std::vector<MonkeyRecordShootout*> MonkeyDatabaseShootout::GetRecordByStatus(MonkeyRecordStatus status) {
    std::vector<MonkeyRecordShootout*> found;
    for (MonkeyRecordShootout& entry : AllMonkeyRecordShootoutsList())
        if (entry.record.Status == status) found.push_back(&entry);
    return found;
}

MonkeyRecordShootout* MonkeyDatabaseShootout::GetRecord(BotLevel level, int spawnPointId) {
    std::vector<MonkeyRecordShootout*> here;
    for (MonkeyRecordShootout& entry : AllMonkeyRecordShootoutsList())
        if (entry.record.SpawnPointId == spawnPointId) here.push_back(&entry);
    if (here.empty()) {
        Log::Error("MonkeyRecordShootout - GetRecord not found for spawnPointId {}", spawnPointId);
        return nullptr;
    }
    const ShootoutRing* ring = ConfigurationHandlers::Current().ShootoutRings->GetShootoutRing(level, Random::Shared().Whole(0, 100));
    if (!ring) return Pick(here);

    std::vector<MonkeyRecordShootout*> within;
    for (MonkeyRecordShootout* entry : here)
        if (entry->flagDist >= ring->Min && entry->flagDist <= ring->Max) within.push_back(entry);
    if (!within.empty()) return Pick(within);
    auto nearest = [&](float distance) {
        return *std::ranges::min_element(here, {}, [=](const MonkeyRecordShootout* entry) { return std::abs(entry->flagDist - distance); });
    };
    MonkeyRecordShootout* toMin = nearest(ring->Min);
    MonkeyRecordShootout* toMax = nearest(ring->Max);
    return std::abs(toMax->flagDist - ring->Max) < std::abs(toMin->flagDist - ring->Min) ? toMax : toMin;
}

// All of them

MonkeyDatabaseByHole* MonkeyDatabaseByHoleList::OfHole(std::string_view holeName) {
    return Assets::Find<MonkeyDatabaseByHole>(std::string(NamePrefix) + std::string(holeName));
}

void MonkeyDatabaseByHoleList::UnloadForEnv(std::string_view environment) {
    for (MonkeyDatabaseByHole* set : Assets::All<MonkeyDatabaseByHole>())
        if (Utf8::Lower(set->name).find(environment) != std::string::npos) Assets::Unload(*set);
}
