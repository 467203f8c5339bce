#include "bots/MonkeyRecord.h"

#include "engine/data/Text.h"

const MonkeyShot* MonkeyPath::GetShotByIndex(int index) const {
    return index >= 0 && index < ShotsCount() ? &shots[static_cast<size_t>(index)] : nullptr;
}

void MonkeyPath::RemoveShot(int index) {
    if (GetShotByIndex(index)) shots.erase(shots.begin() + index);
}

void MonkeyRecord::SetName() {
    const char* status = Status == MonkeyRecordStatus::Tested      ? "\t☺\t[TESTED]"
                         : Status == MonkeyRecordStatus::Discarded ? "\t~\t[DISCARDED]"
                                                                   : "\t \t[NOT TESTED]";
    name = Format("Record{:03}_{}_SP{:02}_{:03}Shots{}", Id, HoleSceneName, SpawnPointId, Path.ShotsCount(), status);
}

int MonkeyRecord::CountedShots() const {
    constexpr double LeastForce = 0.11;
    int count = Path.ShotsCount();
    return count > 0 && !(static_cast<double>(Path.shots.back().Force) > LeastForce) ? count - 1 : count;
}
