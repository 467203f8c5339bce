#include "bots/MonkeyAgent.h"

#include <algorithm>

#include "bots/StateActionLearning.h"
#include "bots/StateActionTesting.h"
#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"
#include "gameplay/ball/BallCollision.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/BallMessages.h"
#include "gameplay/ball/ClubStatHandler.h"
#include "gameplay/ball/PlayerHoleMagnet.h"
#include "gameplay/course/StageManager.h"
#include "net/GameStatus.h"
#include "protocol/Match.h"

REGISTER(MonkeyAgent) {}

namespace {

/// There are recordings for three difficulties.
BotLevel DatabaseOf(BotLevel level) {
    return std::clamp(level, BotLevel::easy, BotLevel::hard);
}

bool IsRush() {
    const GameStatus* game = GameStatus::Instance();
    return game && game->SelectedGameplayType == GameplayTypes::rush;
}

}  // namespace

// --- From the server's hands, and back ---

void MonkeyAgent::OnChangeOwnershipReceived(const golf::ownership_info& ball) {
    SetEnabled(true);
    Mode = MonkeyMode::Playing;
    Type = static_cast<BotLevel>(ball.level);
    const StageManager* stage = StageManager::Instance();
    if (ball.record_id != -1)
        Init(ball.record_id, ball.hole_id, true, static_cast<BotLevel>(ball.dbType));
    else if (ball.hole_id == -1 && stage && stage->HoleLoaded)
        Init(-1, -1, false, BotLevel::very_easy);
}

void MonkeyAgent::OnStart() {
    StageManager* stage = StageManager::Instance();
    if (stage && Mode == MonkeyMode::Playing) stage->AllHolesLoaded.Once(this, &MonkeyAgent::OnAllHolesLoaded);
}

void MonkeyAgent::OnAllHolesLoaded(bool succeeded) {
    if (succeeded) Init(-1, -1, false, BotLevel::very_easy);
}

void MonkeyAgent::Disable() {
    SetEnabled(false);
    Wait();
}

void MonkeyAgent::OnDisable() {
    if (StageManager* stage = StageManager::Instance()) stage->AllHolesLoaded.Remove(this, &MonkeyAgent::OnAllHolesLoaded);
    if (!player) return;
    player->Stopped.Remove(this, &MonkeyAgent::OnStopped);
    player->EndHoleReached.Remove(this, &MonkeyAgent::OnEndHoleReached);
    player->BeginHoleReached.Remove(this, &MonkeyAgent::OnBeginHoleReached);
}

void MonkeyAgent::Listen() {
    player->Stopped.Once(this, &MonkeyAgent::OnStopped);
    player->EndHoleReached.Once(this, &MonkeyAgent::OnEndHoleReached);
    player->BeginHoleReached.Once(this, &MonkeyAgent::OnBeginHoleReached);
}

// --- Hole by hole ---

void MonkeyAgent::Init(int recordId, int holeId, bool isOwnershipChanged, BotLevel database) {
    firstTimePlaying = true;
    shouldHurryUp = false;
    player = Get<GolfPlayer>();
    Expect(static_cast<bool>(player), "a bot without a participant");
    action = std::make_unique<StateActionPlaying>(this);
    hole = player->CurrentHole();
    if (!hole || (isOwnershipChanged && holeId != hole->Id())) return;

    Listen();
    Brain = &MonkeyBrain::GetBrainByDifficulty(Type);
    constexpr int surestAim = 4;
    SetClubPower(*Brain);
    player->PlayerClubStatHandler().SetClubConfig(ClubStatType::Accuracy, surestAim);
    InitOnNextHole(recordId, database);
    if (IsEnabled()) Act();
}

void MonkeyAgent::InitOnNextHole(int recordId, BotLevel database) {
    SnapPositionOnShoot = true;
    Record.reset();
    hole = player->CurrentHole();
    if (!hole || player->HasCompletedAllHoles()) return Disable();

    player->HoleMagnet().SetEnabled(!hole->IsShootout() && !hole->RepeatLastShotForMonkeys);
    holePar = hole->Par();
    FindObstacles();
    if (hole->IsShootout())
        ChooseShootoutRecord();
    else if (recordId != -1 && database == DatabaseOf(database))
        ResumeRecord(recordId, database);
    else
        ChooseRecord();
    if (Record) return;
    Log::Warning("A bot has no recorded shots to play from place {} of {}", player->StartPositionID + 1, hole->ObjectName());
    Disable();
}

void MonkeyAgent::FindObstacles() {
    movingElementTriggers.clear();
    for (MovingElementTrigger* trigger : hole->Object().GetAllInChildren<MovingElementTrigger>())
        movingElementTriggers.emplace_back(trigger);
}

void MonkeyAgent::OnStopped() {
    if (StateActionLearning* learning = Learning()) return learning->OnStopped();
    if (isInHole) return;
    if (hole && hole->IsShootout() && shotIndex > 0)
        CompleteShootout();
    else
        Act();
}

void MonkeyAgent::OnEndHoleReached() {
    if (Mode == MonkeyMode::Playing) InitOnNextHole(-1, BotLevel::very_easy);
}

// --- Outside matches ---

StateActionLearning* MonkeyAgent::Learning() const {
    return Mode == MonkeyMode::Learning ? static_cast<StateActionLearning*>(action->get()) : nullptr;
}

void MonkeyAgent::Begin() {
    Expect(Mode != MonkeyMode::Playing, "a match begins a bot by handing it over");
    SetEnabled(true);
    player = Get<GolfPlayer>();
    hole = player->CurrentHole();
    Expect(static_cast<bool>(hole), "a bot can't learn without a hole");
    holePar = hole->Par();
    isInHole = false;
    shotIndex = 0;
    totalDistanceError = 0;
    Brain = &MonkeyBrain::GetBrainByDifficulty(Type);
    player->PlayerClubStatHandler().SetClubConfig(ClubStatType::Power,
                                                  hole->IsShootout() ? RecordShootout.statsPower : Brain->ClubPower - 1);
    player->HoleMagnet().SetEnabled(!hole->IsShootout());
    FindObstacles();
    player->MoveToSpawnPoint();
    if (hole->StartsFromSand) player->Ground().SetStartsFromSand();
    if (hole->StartsFromIce) player->Ground().SetStartsFromIce();
    Listen();
    if (Mode == MonkeyMode::Learning)
        action = std::make_unique<StateActionLearning>(this);
    else
        action = std::make_unique<StateActionTesting>(this);
    Act();
}

void MonkeyAgent::OnBeginHoleReached() {
    if (Mode == MonkeyMode::Playing) return;
    isInHole = true;
    if (StateActionLearning* learning = Learning())
        learning->OnHoledOut();
    else
        static_cast<StateActionTesting*>(action->get())->OnHoledOut();
}

void MonkeyAgent::OnLateFrame() {
    if (StateActionLearning* learning = Learning()) learning->CheckProgress();
}

// --- Which shots ---

void MonkeyAgent::ChooseRecord() {
    MonkeyDatabaseByHole* recorded = MonkeyDatabaseByHoleList::OfHole(hole->ObjectName());
    if (!recorded) return;
    const MonkeyConfig& config = Brain->Config();
    const bool isRush = IsRush();
    const std::vector<BotCalibration>& calibrations = isRush ? config.CalibrationsRush : config.CalibrationsClassic;
    const int least = holePar + (isRush ? config.Par_Minus : config.Par_MinusClassic);
    const int most = holePar + (isRush ? config.Par_Adder : config.Par_AdderClassic);
    auto fits = [&](const MonkeyRecord& record) { return record.Path.ShotsCount() >= least && record.Path.ShotsCount() <= most; };

    const MonkeyRecord* held = nullptr;
    BotLevel heldLevel = BotLevel::easy;
    for (BotLevel level : {DatabaseOf(Type), BotLevel::hard, BotLevel::medium, BotLevel::easy}) {
        MonkeyDatabase* database = recorded->GetDatabaseByDifficulty(level);
        if (!database) return;
        const MonkeyRecord* drawn = database->GetRandomRecord(player->StartPositionID, holePar, calibrations);
        if (!drawn) continue;
        // Weak bots rather take longer ways than their level says, strong ones shorter ones.
        const int longer = held ? drawn->Path.ShotsCount() - held->Path.ShotsCount() : 0;
        if (!held || fits(*drawn) || (Type < BotLevel::medium ? longer >= 0 : longer <= 0)) {
            held = drawn;
            heldLevel = level;
        }
        if (fits(*held)) break;
    }
    if (!held) return;
    SetClubPower(MonkeyBrain::GetBrainByDifficulty(heldLevel));
    shotIndex = 0;
    Take(*held, heldLevel);
}

void MonkeyAgent::ResumeRecord(int recordId, BotLevel level) {
    MonkeyDatabaseByHole* recorded = MonkeyDatabaseByHoleList::OfHole(hole->ObjectName());
    MonkeyDatabase* database = recorded ? recorded->GetDatabaseByDifficulty(level) : nullptr;
    const MonkeyRecord* record = database ? database->GetRecordByIndex(recordId) : nullptr;
    if (!record) return;
    SetClubPower(MonkeyBrain::GetBrainByDifficulty(level));  // the club that these shots were made with
    shotIndex = player->ShotsCount();
    Take(*record, level);
}

void MonkeyAgent::ChooseShootoutRecord() {
    RecordShootout = {};
    auto* recorded = dynamic_cast<MonkeyDatabaseShootout*>(MonkeyDatabaseByHoleList::OfHole(hole->ObjectName()));
    const MonkeyRecordShootout* drawn = recorded ? recorded->GetRecord(Type, player->StartPositionID + 1) : nullptr;
    if (!drawn) return;
    RecordShootout = *drawn;
    player->PlayerClubStatHandler().SetClubConfig(ClubStatType::Power, drawn->statsPower);
    shotIndex = 0;
    Take(drawn->record, Type);
}

void MonkeyAgent::Take(const MonkeyRecord& record, BotLevel announcedLevel) {
    Record = record;
    Record->Path.Init();
    BallMessages::ChangeOwnership(player->ID(), hole->Id(), record.Id, static_cast<int>(announcedLevel));
}

void MonkeyAgent::SetClubPower(const MonkeyBrain& brain) {
    player->PlayerClubStatHandler().SetClubConfig(ClubStatType::Power, brain.ClubPower - 1);
}

void MonkeyAgent::CompleteShootout() {
    ShootoutCompleted.Raise(this, RecordShootout);
    player->MoveInstantly(RecordShootout.finalPos, false, false);
    Wait();
}

// --- Where nobody played it for a while ---

void MonkeyAgent::SimulateFuturePosition(int milliseconds) {
    if (!player || !Brain || !Record) return;
    const int stepLength = static_cast<int>(Brain->Config().MaxTimeForNextStep * 1000);
    if (stepLength <= 0) return;
    int steps = milliseconds / stepLength;
    bool isShotUnderWay = player->IsMoving();
    if (isShotUnderWay) steps++;
    if (steps < 1) return;
    for (int i = 0; i < steps; i++, isShotUnderWay = false) {
        if (!isShotUnderWay) {
            shotIndex++;
            player->OnShoot(0, {});
            player->StopMoving(true, false, true);
            player->hasBeenPositioned = true;
        }
        const MonkeyShot* next = Record->Path.GetShotByIndex(shotIndex);
        player->MoveInstantly(next ? next->Position : hole->GetHolePos(), false, false);
        player->Looks().ResetTrails();
        if (!next) return;  // it drops into the cup
    }
    player->ResetForMonkeys();
}

// --- For others ---

MonkeyAgentInfo MonkeyAgent::GetInfo() const {
    if (!Record) return {};
    return {.Level = Type, .RecordId = Record->Id, .RecordShotsCount = Record->Path.ShotsCount(), .CurrentShotsCount = shotIndex};
}

Vector3 MonkeyAgent::GetPlanarDistanceFromHoleVector() const {
    return (hole->GetHolePos() - player->BallRigidbody().Position()).Flat();
}
