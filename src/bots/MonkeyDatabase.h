#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "bots/MonkeyRecord.h"
#include "config/handlers/MonkeyConfigHandler.h"
#include "engine/objects/Asset.h"

/// The recordings of one hole for one difficulty.
class MonkeyDatabase {
public:
    BotLevel Type = BotLevel::easy;

    const std::vector<MonkeyRecord>& Records() const { return records; }
    int RecordsCount() const { return static_cast<int>(records.size()); }
    /// Null past the end.
    MonkeyRecord* GetRecordByIndex(int index);
    MonkeyRecord* GetRandomRecord();
    /// One of this start position (from 0) whose strokes fit a result that is drawn by its chance; null when there is none of it.
    MonkeyRecord* GetRandomRecord(int startPosition, int par, const std::vector<BotCalibration>& calibrations);

    void AddRecord(MonkeyRecord record) { records.push_back(std::move(record)); }
    void RemoveRecord(int index);
    void ClearRecords() { records.clear(); }
    void ClearAboveShotsCount(int count);
    void ClearBelowShotsCount(int count);
    void FilterBySpawnPointId(int id);
    void RemoveByStatus(MonkeyRecordStatus status);
    void ChangeStatus(MonkeyRecordStatus from, MonkeyRecordStatus to);
    void RenameScene(const std::string& name);
    void FilterRecordsByStatusAndShotsCount(MonkeyRecordStatus status, int count);
    int GetRecordsCountByStatus(MonkeyRecordStatus status) const;
    int GetRecordsCountByShotsCount(int count) const;
    int GetRecordsCountByStatusAndShotsCount(MonkeyRecordStatus status, int count) const;
    int NotTestedRecordsCount() const { return GetRecordsCountByStatus(MonkeyRecordStatus::NotTested); }

    /// Numbers and names the records by their places.
    void SetupRecords();

private:
    template <typename Condition>
    void RemoveWhere(Condition condition);

    std::vector<MonkeyRecord> records;
};

/// What is known of one hole, named "MonkeyDatabaseByHole_" and the hole's name. Read from short texts (see ShotText.h), when the hole is
/// played for the first time.
class MonkeyDatabaseByHole : public Asset {
public:
    std::string easy, medium, hard;  // as written

    /// Null when this difficulty has none.
    MonkeyDatabase* GetDatabaseByDifficulty(BotLevel level);
    /// For the tools that record.
    MonkeyDatabase& MakeDatabase(BotLevel level);

    void OnLoaded() override {}

protected:
    std::map<BotLevel, MonkeyDatabase> databases;
    std::string SceneName() const;
};

/// A hole on which one shot decides.
class MonkeyDatabaseShootout final : public MonkeyDatabaseByHole {
public:
    std::string shots;  // as written

    std::vector<MonkeyRecordShootout>& AllMonkeyRecordShootoutsList();
    MonkeyRecordShootout* GetRecordByIndex(int index);
    void SetDiscardedAsNotTested();
    std::vector<MonkeyRecordShootout*> GetRecordByStatus(MonkeyRecordStatus status);
    /// From a distance band that is drawn by the level's chances; the nearest to it when none lies within. Spawn points count from 1.
    MonkeyRecordShootout* GetRecord(BotLevel level, int spawnPointId);
    void SetupRecords();

private:
    std::vector<MonkeyRecordShootout> list;
    bool isRead = false;
};

/// Everything that is loaded.
class MonkeyDatabaseByHoleList {
public:
    /// By the name of the hole's object; null when nobody recorded it.
    static MonkeyDatabaseByHole* OfHole(std::string_view holeName);
    /// Those whose names hold the landscape's, in lower case.
    static void UnloadForEnv(std::string_view environment);
};
