#pragma once

#include <memory>
#include <vector>

#include "engine/objects/Component.h"

class GolfPlayer;

/// One power that acts on a ball until it has had its effect.
class BallPower {
public:
    int Id = 0;  // of the product that is used up
    virtual ~BallPower() = default;
    /// In every frame; true when it is used up.
    virtual bool Execute(GolfPlayer& player) const = 0;
};

/// A ball that rolls into sand goes on as on grass.
class BallPowerSandMan final : public BallPower {
public:
    static constexpr int product = 9000;
    bool Execute(GolfPlayer& player) const override;
};

/// Ice slows the ball.
class BallPowerIceBraker final : public BallPower {
public:
    static constexpr int product = 9001;
    bool Execute(GolfPlayer& player) const override;
};

/// Draws a ball that is near the cup towards it.
class BallPowerMagnet final : public BallPower {
public:
    float activationDistance = 3, force = 5;
    bool Execute(GolfPlayer& player) const override;
};

/// What the player's ball can do today. Below the participant.
class BallPowerHandler final : public Component {
public:
    void Equip(std::unique_ptr<BallPower> power, int id = 0);
    /// Those that the player has chosen and still owns.
    void EquipPlayerPowers();
    int Count() const { return static_cast<int>(equippedPowers->size()); }

    void OnStart() override;
    void OnFrame() override;

private:
    void OnInPlay(bool begins);

    Ref<GolfPlayer> player;
    NotCloned<std::vector<std::unique_ptr<BallPower>>> equippedPowers;
};
