#pragma once

#include <string>
#include <vector>

#include "bots/MonkeyAgent.h"

/// Teaches bots a hole, outside matches: in Learning they look for ways to the cup and fill the hole's databases, in Testing they play
/// every record and mark those that no longer lead there. Stands on the hole; in a match it goes away by itself.
class MonkeyAcademy final : public Component {
public:
    MonkeyMode mode = MonkeyMode::Learning;
    BotLevel difficulty = BotLevel::easy;  // of the database in work
    int monkeysAtOnce = 10;                // whoever ends makes room for the next
    bool snapPositionOnShoot = true;
    std::string participant = "golfPlayer";  // a layout
    Ref<MonkeyDatabaseByHole> databaseByHole;

    /// Learning: how many records each spawn point gets of every result. Testing: nothing.
    int recordsWanted = 2;
    float patience = 200;  // seconds without a new record
    /// Everything was learned that is wanted (or nothing new for so long that it can't be done), or everything was tested.
    bool IsDone() const;
    int RunningMonkeys() const { return static_cast<int>(agents.size()); }

    void OnStart() override;
    void OnFrame() override;

private:
    struct Student {
        Ref<MonkeyAgent> agent;
        int record = -1;  // that it tests
    };

    bool IsShootout() const;
    MonkeyDatabase& CurrentDatabase() const;
    MonkeyDatabaseShootout& CurrentShootout() const;

    MonkeyAgent& CreateMonkey(int spawnPoint);
    void TeachNext();
    void TestNext();
    void End(MonkeyAgent* agent);
    int RecordOf(const MonkeyAgent* agent) const;
    /// The spawn point, from 0, with the fewest records; -1 when all have enough.
    int NeediestSpawnPoint() const;

    void On_Monkey_DiscardedFromLearning(MonkeyAgent* agent);
    void On_Monkey_HoleReached(MonkeyAgent* agent);
    void On_Monkey_DiscardedFromTesting(MonkeyAgent* agent);
    void On_Monkey_ShootoutCompleted(MonkeyAgent* agent, const MonkeyRecordShootout& shot);
    void SetStatus(MonkeyAgent* agent, MonkeyRecordStatus status);

    Ref<Hole> hole;
    std::vector<Student> agents;
    std::vector<Ref<MonkeyAgent>> ended;  // destroyed with the next frame
    int test_currentIndex = 0, recordsKnown = 0;
    float secondsWithoutNews = 0;
};
