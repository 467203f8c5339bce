#include "gameplay/aim/ShotTrajectoryPreview.h"

#include "engine/objects/Layers.h"
#include "engine/objects/SceneObject.h"
#include "engine/picture/LineRenderer.h"
#include "engine/time/Clocks.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/ClubStatHandler.h"
#include "gameplay/ball/GolfPlayer.h"

REGISTER(ShotTrajectoryPreview) {
    FIELDS(line, trajectoryMaxLength, tiling, rules, isControlStatEnabled);
    METHODS(SetControlStat);
}

void ShotTrajectoryPreview::OnStart() {
    rules.layers = Layers::Mask("Ground", "Default");
    rules.bounces = false;
}

void ShotTrajectoryPreview::OnFrame() {
    const InputsManager* inputs = InputsManager::Instance();
    const GolfPlayer* player = AimedBall::Player();
    line->points.clear();
    if (!inputs || !inputs->InputBall || !player) return;
    const InputBall& aim = *inputs->InputBall;
    const Vector3 direction = Vector3(aim.CurrentDirection.x, 0, aim.CurrentDirection.z).Normalized();
    if (aim.IsDragging && inputs->IsInputEnable() && direction != Vector3::zero) Show(*player, direction, aim.CurrentShootPower);
}

void ShotTrajectoryPreview::Show(const GolfPlayer& player, const Vector3& direction, float power) {
    const ClubStatHandler& club = player.PlayerClubStatHandler();
    const NewClubStatControlConfig& control = club.NewControlConfig;
    const Vector3 ball = player.BallRigidbody().Object().Position(), below = ball - AimedBall::Place(player);
    line->points = GuidelinePath(ball, direction, club.GuideLineConfig.Curve.At(power) * trajectoryMaxLength, rules).points;
    for (Vector3& point : line->points) point -= below;

    const Color color = swing.Advance({control.PowerThreshold, control.MinColorSpeed, control.MaxColorSpeed}, power, FrameTime::Delta());
    line->SetStartColor(color);
    line->SetEndColor(color);
    const float wild = isControlStatEnabled ? Scalar::InverseLerp(control.PowerThreshold, 1, power) : 0;
    line->SetStartWidth(control.MinLineWidth);
    line->SetEndWidth(Scalar::Lerp(control.MinLineWidth, control.MaxLineWidth, wild));
    Animate();
}

void ShotTrajectoryPreview::Animate() {
    static const PropertyName picture = "_MainTex";
    const std::shared_ptr<Material> material = line->OwnMaterial();
    if (!material) return;
    material->SetTextureScale(picture, tiling);
    material->SetTextureOffset(picture, {Scalar::Repeat(material->GetTextureOffset(picture).x - FrameTime::Delta(), 1), 0});
}
