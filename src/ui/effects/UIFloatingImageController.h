#pragma once

#include <vector>

#include "core/visual/CanvasLooks.h"
#include "engine/canvas/RectPlace.h"

class Sprite;
class UIFloatingImageController;

/// One of the images that float.
class UIFloatingImage final : public Component {
public:
    void SetOwner(UIFloatingImageController& controller);
    void StartFloating(double time, float floatingDuration);
    /// True when the flight is over.
    bool UpdateFloating();

    void OnWake() override;

private:
    Ref<UIFloatingImageController> uiFloatingImageController;
    Ref<ImageColor> image;
    double startTime = 0;
    float floatingDuration = 1, sinCoeff = 0;
    Vector3 startPos, startRotation, endRotation, noiseVector;
};

/// Keeps releasing images that float from one point of the world to another in an arc, each a little differently. Runs on game time.
class UIFloatingImageController final : public Component {
public:
    enum class EasingType { LINEAR, EaseInOutCirc };

    Ref<UIFloatingImage> itemTemplate;
    int poolSize = 10;
    Vector3 startPos, endPos;  // in the world
    float sinCoeff = 0;        // how far aside, at most, in the middle of the flight
    float startAlpha = 1, middleAlpha = 1, endAlpha = 1;
    float startScale = 1, middleScale = 1, endScale = 1;
    float floatingDurationMin = 1, floatingDurationMax = 1;                      // seconds
    float spawnFrequencyMin = 0.5f, spawnFrequencyMax = 0.5f;                    // seconds between two releases
    Vector3 startRotationMin, startRotationMax, endRotationMin, endRotationMax;  // degrees
    Vector3 noiseVectorMin, noiseVectorMax;
    float noiseDurationCoeff = 0;  // the part of the flight at which the noise is strongest; 0: no noise
    EasingType InterpType = EasingType::LINEAR;
    bool isActive = false;

    void StartSpawn();
    /// The last images land first.
    void StopSpawn() { haveToStop = true; }
    void Reset();
    void ResetAll();
    void ResetPoolSprite(Sprite* sprite);
    UIFloatingImage* GetNextPoolItem();

    void OnStart() override;
    void OnEnable() override { ResetAll(); }
    void OnDisable() override { ResetAll(); }
    void OnFrame() override;

private:
    void Release(double now);

    std::vector<Ref<UIFloatingImage>> pool, floatingList;
    bool haveToStop = false;
    double lastSpawnTimer = -1;
    float spawnFrequency = 0;
    int currentIdx = -1;
};
using FloatingEasingType = UIFloatingImageController::EasingType;
VALUE_NAMES(FloatingEasingType, LINEAR, EaseInOutCirc)
