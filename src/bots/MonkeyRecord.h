#pragma once

#include <string>
#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/math/Vector.h"
#include "gameplay/hazards/MovingObject.h"

/// Where the obstacles of one place stood when a shot was recorded.
struct MovingElementTriggerData {
    int TriggerId = 0;
    std::vector<MonkeyMovingObstacleData> MovingObstacleDataArray;
};

struct MonkeyShot {
    Vector3 Position, Direction;
    float Force = 0;  // 0..1 of the shot's power
    ::MovingElementTriggerData MovingElementTriggerData = {};
};

/// The shots that lead from a spawn point into the cup.
struct MonkeyPath {
    std::vector<MonkeyShot> shots;
    int OriginalShotsCount = 0;  // what a bot replays, even when a test adds more

    void Init() { OriginalShotsCount = ShotsCount(); }
    int ShotsCount() const { return static_cast<int>(shots.size()); }
    /// Null behind the last one.
    const MonkeyShot* GetShotByIndex(int index) const;
    void AddShot(MonkeyShot shot) { shots.push_back(std::move(shot)); }
    void RemoveShot(int index);
};

enum class MonkeyRecordStatus { NotTested, Tested, Discarded };
VALUE_NAMES(MonkeyRecordStatus, NotTested, Tested, Discarded)

/// One recorded play of a hole.
struct MonkeyRecord {
    std::string name;
    int Id = 0;  // its place in the database, which the server hands on
    std::string HoleSceneName;
    int SpawnPointId = 1;  // from 1
    MonkeyRecordStatus Status = MonkeyRecordStatus::NotTested;
    MonkeyPath Path;

    void SetName();
    /// Shots that count as strokes when a result is drawn: a last touch of almost no force doesn't.
    int CountedShots() const;
};

/// A shootout's one shot and what came of it.
struct MonkeyRecordShootout {
    MonkeyRecord record;
    float flagDist = 0;
    Vector3 finalPos;
    int statsPower = 0;
};
