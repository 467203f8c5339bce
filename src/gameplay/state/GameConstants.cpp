#include "gameplay/state/GameConstants.h"

#include "engine/objects/TypeInfo.h"

REGISTER(GameConstantsSO) {
    FIELDS(EnableBounceOverride, VelocityMultiplierOnEachBounce, BounceOnGroundRecognitionThreshold, GroundRecognitionAngle,
           ImpulseOnBounceThreshold, VelocityMagnitudeOnFirstBounce, MaxSlopeForRolling, EnableCheckBallStuckOnSlope,
           WaterSplashSpeedThreshold, BallRampSoundSqrMagnetudeThreshold, CameraPositionOffset, GoToRewardPageShootout_WaitTime,
           GoToAirAfterHole_WaitTime, GoToAirAfterHole_ShootoutWaitTime, GoToAirAfterHole_lerpSpeed, GoToAirAfterHole_Position,
           GoToAirAfterHole_ShootoutPosition, GoToAirAfterHoleTarget_Position, BallBaseDrag, GrassDragCoeff, SandDragCoeff, IceDragCoeff,
           SlopeDragCoeff, WaterPondDragCoeff, IceBrakerCoeff, BallAngularDragOnIce, ShootAngleOnSand, ShotPowerByDistanceCurve0,
           ShotPowerByDistanceCurve1, ShotPowerByDistanceCurve2, ShotPowerByDistanceCurve3, ShotPowerByDistanceCurve4,
           MinimumHelpingAngleTrigger, DegreePerLevel, TooCloseToHelpDistance, SpeedThresholdForInputEnableOnTapInRush,
           MagnetInnerRadiusIncrementPerLevel, BaseMagnetInnerForce, RepulsivePower, MaximumAllowedAngleInner, InnerRadius, InnerRadiusTiny,
           NoEscapeRadius, DeltaAltitude, MaxMagnetAttractBallSpeed);
}

float GameConstantsSO::EvaluatePowerByDistance(int clubPower, float distance) const {
    switch (clubPower) {
        case 1: return ShotPowerByDistanceCurve1.At(distance);
        case 2: return ShotPowerByDistanceCurve2.At(distance);
        case 3: return ShotPowerByDistanceCurve3.At(distance);
        case 4: return ShotPowerByDistanceCurve4.At(distance);
        default: return ShotPowerByDistanceCurve0.At(distance);
    }
}

namespace {

/// Read in every physics step: the search by name is made once.
GameConstantsSO* Named(std::string_view name, Ref<GameConstantsSO>& known) {
    if (!known) known = Assets::Find<GameConstantsSO>(name);
    return known.Get();
}

}  // namespace

const GameConstantsSO& GameConstants::OfPlayers() {
    static const GameConstantsSO untuned;
    static Ref<GameConstantsSO> constants;
    const GameConstantsSO* tuned = Named("GameConstants", constants);
    return tuned ? *tuned : untuned;
}

const GameConstantsSO& GameConstants::OfMonkeys() {
    static Ref<GameConstantsSO> constants;
    const GameConstantsSO* tuned = Named("GameConstantsSOForMonkeys", constants);
    if (!tuned) tuned = Named("GameConstants", constants);  // nobody made others for them: kept, too
    return tuned ? *tuned : OfPlayers();
}
