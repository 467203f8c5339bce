#pragma once

#include "engine/math/Curve.h"
#include "engine/math/Vector.h"
#include "engine/objects/Asset.h"

/// How the game feels in the hand. Speeds are units a second, angles degrees, times seconds; drags are factors of BallBaseDrag.
class GameConstantsSO final : public Asset {
public:
    // Landings
    bool EnableBounceOverride = false;
    float VelocityMultiplierOnEachBounce = 0.1f;
    float BounceOnGroundRecognitionThreshold = 1;  // downwards
    float GroundRecognitionAngle = 10;
    float ImpulseOnBounceThreshold = 1;
    float VelocityMagnitudeOnFirstBounce = 3.4f;
    float MaxSlopeForRolling = 30;
    bool EnableCheckBallStuckOnSlope = true;
    float WaterSplashSpeedThreshold = 4;
    float BallRampSoundSqrMagnetudeThreshold = 20;

    // Camera
    Vector3 CameraPositionOffset{0, 1.9f, -2.4f};
    float GoToRewardPageShootout_WaitTime = 4;
    float GoToAirAfterHole_WaitTime = 0.8f, GoToAirAfterHole_ShootoutWaitTime = 0.8f;
    float GoToAirAfterHole_lerpSpeed = 6;
    Vector3 GoToAirAfterHole_Position{0, 4, -4}, GoToAirAfterHole_ShootoutPosition{0, 1, -3}, GoToAirAfterHoleTarget_Position{0, 4, -4};

    // Drag
    float BallBaseDrag = 0.7f;
    float GrassDragCoeff = 1, SandDragCoeff = 14, IceDragCoeff = 0.01f, SlopeDragCoeff = 0.05f, WaterPondDragCoeff = 0.05f;
    float IceBrakerCoeff = 2;  // on ice, with that ball power
    float BallAngularDragOnIce = 0.1f;

    // Shots
    float ShootAngleOnSand = 45;
    Curve ShotPowerByDistanceCurve0, ShotPowerByDistanceCurve1, ShotPowerByDistanceCurve2, ShotPowerByDistanceCurve3;
    Curve ShotPowerByDistanceCurve4;
    float MinimumHelpingAngleTrigger = 5, DegreePerLevel = 1, TooCloseToHelpDistance = 3;
    float SpeedThresholdForInputEnableOnTapInRush = 1;

    // Cup
    float MagnetInnerRadiusIncrementPerLevel = 0.4f, BaseMagnetInnerForce = 2.5f;
    float RepulsivePower = 200;  // an impulse: our assets say 2
    int MaximumAllowedAngleInner = 90;
    float InnerRadius = 0.4f, InnerRadiusTiny = 0.27f, NoEscapeRadius = 0.4f, DeltaAltitude = 3.5f, MaxMagnetAttractBallSpeed = 8;

    /// The part of full power that reaches so far with a club of this power (1 to 4; any other value reads curve 0).
    float EvaluatePowerByDistance(int clubPower, float distance) const;
};

/// The asset "GameConstants", with default values while nobody has made it, and "GameConstantsSOForMonkeys" for the balls of bots; without
/// that one they feel like everybody's.
class GameConstants {
public:
    static const GameConstantsSO& OfPlayers();
    static const GameConstantsSO& OfMonkeys();
};
