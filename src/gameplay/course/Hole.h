#pragma once

#include <string>
#include <vector>

#include "config/handlers/HoleConfigHandler.h"
#include "engine/math/Vector.h"
#include "engine/objects/Component.h"
#include "engine/objects/SceneObject.h"
#include "engine/picture/Lighting.h"
#include "gameplay/course/AIGraph.h"

/// Where a ball begins a hole. Its object's name, "SP_01", gives its place among the others.
class SpawnPoint final : public Component {
public:
    /// From 1, as bots and the server count them.
    int Number() const;
};

/// The flag, made from its layout and put on the hole's placeholder.
class HoleFlag final : public Component {
public:
    Ref<SceneObject> GfxTransform, HoleTriggers;
    void SetupGfx(bool enabled, float holeOffset);
};

/// A landscape that holes stand in.
class EnvData final : public Component {
public:
    static inline Ref<EnvData> CurrentEnvData;  // the one that came last

    Ref<Light> MainLight;
    Ref<SceneObject> Env;  // its scenery

    void OnWake() override { CurrentEnvData = this; }
};

/// One hole of a course, on the root of its scene.
class Hole final : public Component {
public:
    // Set by the scene
    Ref<SceneObject> HoleGfx, HoleParticleFx, FlagPlaceholder;
    Ref<Light> DirLight;
    float YHoleOffset = 0;
    // For bots
    bool RepeatLastShotForMonkeys = false, StartsFromSand = false, StartsFromIce = false;
    bool ConsiderDistanceError = true, HasSandForMonkeys = false, HasIceForMonkeys = false;

    Ref<AIGraph> graph;  // null when the hole has none

    /// Never null for a hole that the configuration knows.
    const HoleConfig* Config() const;
    int Id() const { return Config() ? Config()->ID : 0; }
    int Par() const { return Config() ? Config()->Par : 0; }
    bool IsShootout() const;

    /// Of the trigger in the cup.
    Vector3 GetHolePos() const;
    SceneObject* GetHoleTrans() const;
    /// Of the visible flag.
    Vector3 GetHoleGfxPosition() const;
    SceneObject* GetHoleGfxTrans() const;
    /// The nearest there is for an index outside; null for a hole without any.
    SpawnPoint* GetSpawnPoint(int index) const;
    SpawnPoint* GetRandomSpawnPoint() const;
    /// How much higher the hole's bodies lie than what is seen of them.
    float CurrentLevelOffset() const;
    void SetupGfx(bool enabled);

    void OnWake() override;

private:
    void PutUpFlag(SceneObject& place);

    std::vector<Ref<SpawnPoint>> spawnPoints;
    Ref<SceneObject> holeTrigger;  // the object of that name, in the cup
    Ref<HoleFlag> holeFlag;
};
