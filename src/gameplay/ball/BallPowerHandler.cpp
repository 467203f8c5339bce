#include "gameplay/ball/BallPowerHandler.h"

#include "config/TerrainType.h"
#include "engine/objects/TypeInfo.h"
#include "gameplay/ball/BallCollision.h"
#include "gameplay/ball/BallPowerManager.h"
#include "gameplay/ball/BallSounds.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/Hole.h"
#include "net/GameStatus.h"

REGISTER(BallPowerHandler) {}

bool BallPowerSandMan::Execute(GolfPlayer& player) const {
    BallCollision& ground = player.Ground();
    if (!ground.IsOn(TerrainType::Sand) || ground.WasOn(TerrainType::Sand) || ground.CameFromHeaven) return false;
    ground.OverrideTerrainBehaviour();
    return true;
}

bool BallPowerIceBraker::Execute(GolfPlayer& player) const {
    if (!player.Ground().IsOn(TerrainType::Ice)) return false;
    player.Ground().OverrideTerrainBehaviour();
    return true;
}

bool BallPowerMagnet::Execute(GolfPlayer& player) const {
    const Hole* hole = player.CurrentHole();
    if (!hole) return false;
    const Vector3 way = (hole->GetHolePos() - player.BallRigidbody().Position()).Flat();
    if (way.Length() > activationDistance) return false;
    player.BallRigidbody().AddForce(way.Normalized() * force);
    return player.IsInHole;
}

void BallPowerHandler::OnStart() {
    player = GetInParents<GolfPlayer>();
    player->InPlay.Once(this, &BallPowerHandler::OnInPlay);
}

void BallPowerHandler::OnInPlay(bool begins) {
    equippedPowers->clear();
    const GameStatus* game = GameStatus::Instance();
    const bool counts = !game || game->IsStartedPlaying;  // practice and lucky shots use none up
    if (begins && counts && player->IsPlayer()) EquipPlayerPowers();
}

void BallPowerHandler::Equip(std::unique_ptr<BallPower> power, int id) {
    power->Id = id;
    equippedPowers->push_back(std::move(power));
}

void BallPowerHandler::EquipPlayerPowers() {
    equippedPowers->clear();
    const BallPowerManager* owned = BallPowerManager::Instance();
    if (!owned) return;
    for (const BallPowerData* power : owned->GetEquippedBallPowers()) {
        if (power->Quantity < 1) continue;
        if (power->Id == BallPowerSandMan::product) Equip(std::make_unique<BallPowerSandMan>(), power->Id);
        if (power->Id == BallPowerIceBraker::product) Equip(std::make_unique<BallPowerIceBraker>(), power->Id);
    }
}

void BallPowerHandler::OnFrame() {
    std::erase_if(*equippedPowers, [this](const auto& power) {
        if (!power->Execute(*player)) return false;
        BallEffect(*player, "Fx_BallAppears");
        BallSound(*player, "ball_power");
        if (BallPowerManager* owned = BallPowerManager::Instance()) owned->ConsumeBallPower(power->Id);
        return true;
    });
}
