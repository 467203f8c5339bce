#pragma once

#include <map>
#include <memory>
#include <vector>

#include "config/RoomsAbove.h"
#include "core/scene/Manager.h"

class BallPowersConfigsHandler;
struct BallPowerConfig;

struct BallPowerData {
    int Id = 0, Quantity = 0;
    bool IsEquipped = false;
    const BallPowerConfig* config = nullptr;
};

/// The powers that the player's ball can have.
class BallPowerManager final : public Manager<BallPowerManager>, public IBallPowerOwner {
public:
    void initialize();
    /// Null for one that isn't configured.
    const BallPowerData* GetBallPower(int id) const;
    std::vector<const BallPowerData*> GetEquippedBallPowers() const;
    bool Equip(int id);
    void Unequip(int id);
    void SetBallPowerQuantity(int id, int quantity) override;
    bool ConsumeBallPower(int id);

    void OnWake() override;

private:
    void Save() const;
    void Load();

    std::shared_ptr<BallPowersConfigsHandler> powers;  // keeps the records that are pointed at
    std::map<int, BallPowerData> BallPowersDataById;
    std::vector<int> equipped;  // in the order in which they were
};
