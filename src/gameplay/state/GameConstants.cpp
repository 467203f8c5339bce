#include "gameplay/state/GameConstants.h"

#include "engine/objects/TypeInfo.h"

REGISTER(GameConstantsSO) {
    using T = GameConstantsSO;
    Field("EnableBounceOverride", &T::EnableBounceOverride);
    Field("VelocityMultiplierOnEachBounce", &T::VelocityMultiplierOnEachBounce);
    Field("BounceOnGroundRecognitionThreshold", &T::BounceOnGroundRecognitionThreshold);
    Field("GroundRecognitionAngle", &T::GroundRecognitionAngle);
    Field("ImpulseOnBounceThreshold", &T::ImpulseOnBounceThreshold);
    Field("VelocityMagnitudeOnFirstBounce", &T::VelocityMagnitudeOnFirstBounce);
    Field("MaxSlopeForRolling", &T::MaxSlopeForRolling);
    Field("EnableCheckBallStuckOnSlope", &T::EnableCheckBallStuckOnSlope);
    Field("WaterSplashSpeedThreshold", &T::WaterSplashSpeedThreshold);
    Field("BallRampSoundSqrMagnetudeThreshold", &T::BallRampSoundSqrMagnetudeThreshold);
    Field("CameraPositionOffset", &T::CameraPositionOffset);
    Field("GoToRewardPageShootout_WaitTime", &T::GoToRewardPageShootout_WaitTime);
    Field("GoToAirAfterHole_WaitTime", &T::GoToAirAfterHole_WaitTime);
    Field("GoToAirAfterHole_ShootoutWaitTime", &T::GoToAirAfterHole_ShootoutWaitTime);
    Field("GoToAirAfterHole_lerpSpeed", &T::GoToAirAfterHole_lerpSpeed);
    Field("GoToAirAfterHole_Position", &T::GoToAirAfterHole_Position);
    Field("GoToAirAfterHole_ShootoutPosition", &T::GoToAirAfterHole_ShootoutPosition);
    Field("GoToAirAfterHoleTarget_Position", &T::GoToAirAfterHoleTarget_Position);
    Field("BallBaseDrag", &T::BallBaseDrag);
    Field("GrassDragCoeff", &T::GrassDragCoeff);
    Field("SandDragCoeff", &T::SandDragCoeff);
    Field("IceDragCoeff", &T::IceDragCoeff);
    Field("SlopeDragCoeff", &T::SlopeDragCoeff);
    Field("WaterPondDragCoeff", &T::WaterPondDragCoeff);
    Field("IceBrakerCoeff", &T::IceBrakerCoeff);
    Field("BallAngularDragOnIce", &T::BallAngularDragOnIce);
    Field("ShootAngleOnSand", &T::ShootAngleOnSand);
    Field("ShotPowerByDistanceCurve0", &T::ShotPowerByDistanceCurve0);
    Field("ShotPowerByDistanceCurve1", &T::ShotPowerByDistanceCurve1);
    Field("ShotPowerByDistanceCurve2", &T::ShotPowerByDistanceCurve2);
    Field("ShotPowerByDistanceCurve3", &T::ShotPowerByDistanceCurve3);
    Field("ShotPowerByDistanceCurve4", &T::ShotPowerByDistanceCurve4);
    Field("MinimumHelpingAngleTrigger", &T::MinimumHelpingAngleTrigger);
    Field("DegreePerLevel", &T::DegreePerLevel);
    Field("TooCloseToHelpDistance", &T::TooCloseToHelpDistance);
    Field("SpeedThresholdForInputEnableOnTapInRush", &T::SpeedThresholdForInputEnableOnTapInRush);
    Field("MagnetInnerRadiusIncrementPerLevel", &T::MagnetInnerRadiusIncrementPerLevel);
    Field("BaseMagnetInnerForce", &T::BaseMagnetInnerForce);
    Field("RepulsivePower", &T::RepulsivePower);
    Field("MaximumAllowedAngleInner", &T::MaximumAllowedAngleInner);
    Field("InnerRadius", &T::InnerRadius);
    Field("InnerRadiusTiny", &T::InnerRadiusTiny);
    Field("NoEscapeRadius", &T::NoEscapeRadius);
    Field("DeltaAltitude", &T::DeltaAltitude);
    Field("MaxMagnetAttractBallSpeed", &T::MaxMagnetAttractBallSpeed);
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
