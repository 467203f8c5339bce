#include "gameplay/course/Hole.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "engine/data/Expect.h"
#include "engine/data/Log.h"
#include "engine/data/Utf8.h"
#include "engine/math/Random.h"
#include "engine/objects/Layout.h"
#include "gameplay/course/StageManager.h"

REGISTER(SpawnPoint) {}

REGISTER(EnvData) {
    FIELDS(MainLight, Env);
}

REGISTER(HoleFlag) {
    FIELDS(GfxTransform, HoleTriggers);
}

REGISTER(Hole) {
    FIELDS(HoleGfx, HoleParticleFx, FlagPlaceholder, DirLight, YHoleOffset, RepeatLastShotForMonkeys, StartsFromSand, StartsFromIce,
           ConsiderDistanceError, HasSandForMonkeys, HasIceForMonkeys);
}

int SpawnPoint::Number() const {
    const std::string& name = ObjectName();
    const size_t digits = name.find_first_of("0123456789");
    Expect(digits != std::string::npos, "a spawn point is named after its number, such as SP_01");
    return std::atoi(name.c_str() + digits);
}

void HoleFlag::SetupGfx(bool enabled, float holeOffset) {
    if (!GfxTransform) return;
    GfxTransform->SetActive(enabled);
    GfxTransform->SetPosition(Object().Position() - Vector3::up * holeOffset);
}

void Hole::OnWake() {
    if (FlagPlaceholder) PutUpFlag(*FlagPlaceholder);
    if (!HoleParticleFx) HoleParticleFx = Object().Find("Fx");
    holeTrigger = Object().FindDeep("HoleTrigger");
    graph = Object().GetInChildren<AIGraph>();

    spawnPoints.clear();
    for (SpawnPoint* point : Object().GetAllInChildren<SpawnPoint>()) spawnPoints.emplace_back(point);
    std::ranges::sort(spawnPoints, {}, [](const Ref<SpawnPoint>& point) { return point->ObjectName(); });

    if (StageManager* stage = StageManager::Instance()) stage->RegisterTemplate(*this);
}

/// The flag brings the cup's triggers. Nobody holes out in a shootout: how near the ball came to the target is what counts.
void Hole::PutUpFlag(SceneObject& place) {
    SceneObject* flag = Layout::Create("flag", &place);
    if (!flag) return Log::Error("{} has no flag: its layout is missing", ObjectName());
    flag->SetLocalPosition({});
    flag->SetLocalRotation({});
    flag->SetLocalScale(Vector3::one);
    holeFlag = flag->GetInChildren<HoleFlag>(true);
    if (!holeFlag || !IsShootout()) return;
    Layout::Create("shootoutTarget", holeFlag->GfxTransform.Get());
    if (holeFlag->HoleTriggers) holeFlag->HoleTriggers->SetActive(false);
}

const HoleConfig* Hole::Config() const {
    return ConfigurationHandlers::Current().HolesConfigs->GetHoleConfigBySceneName(Utf8::Lower(ObjectName()));
}

bool Hole::IsShootout() const {
    return ObjectName().find("hootout") != std::string::npos;
}

SceneObject* Hole::GetHoleTrans() const {
    return holeTrigger.Get();
}
Vector3 Hole::GetHolePos() const {
    return holeTrigger ? holeTrigger->Position() : Object().Position();
}

SceneObject* Hole::GetHoleGfxTrans() const {
    return holeFlag ? holeFlag->GfxTransform.Get() : nullptr;
}
Vector3 Hole::GetHoleGfxPosition() const {
    const SceneObject* flag = GetHoleGfxTrans();
    return flag ? flag->Position() : GetHolePos() - Vector3::up * CurrentLevelOffset();
}

SpawnPoint* Hole::GetSpawnPoint(int index) const {
    if (spawnPoints.empty()) return nullptr;
    return spawnPoints[std::clamp(index, 0, static_cast<int>(spawnPoints.size()) - 1)].Get();
}
SpawnPoint* Hole::GetRandomSpawnPoint() const {
    return GetSpawnPoint(Random::Shared().Whole(0, static_cast<int>(spawnPoints.size())));
}

float Hole::CurrentLevelOffset() const {
    const float height = Object().Position().y;
    return height != 0 ? height : YHoleOffset;
}

void Hole::SetupGfx(bool enabled) {
    for (const Ref<SceneObject>& part : {HoleGfx, HoleParticleFx})
        if (part) part->SetActive(enabled);
    if (holeFlag) holeFlag->SetupGfx(enabled, CurrentLevelOffset());
}
