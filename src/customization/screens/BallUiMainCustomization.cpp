#include "customization/screens/BallUiMainCustomization.h"

#include <cmath>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "customization/looks/CharacterCustomizationModelSO.h"
#include "engine/objects/Layout.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Texture.h"
#include "engine/time/Clocks.h"

REGISTER(BallUiMainCustomization) {
    FIELDS(handler, turning, eye, speedmult);
}

namespace {

const PropertyName shift = "_ShiftTime", mainTexture = "_MainTex";
constexpr float shiftPerSecond = 0.1f, keptSpeed = 0.9f, framesPerSecond = 60;
constexpr float rollSpeed = 1.7f, ballRadius = 0.1f;  // units
constexpr float farBelow = -3000, betweenPlaces = 100;
// Close: the ball fills the picture. Trails are seen to the left of the ball.
const Vector3 eyeClose{0, 0.041f, -0.588f}, eyeAtBall{0, 0.055f, -0.68f}, eyeForTrails{-0.3f, 0.13f, -1.6f}, eyeForEffects{0, 1.5f, -8.6f};
constexpr float eyeSpeed = 9;    // part of the way in a second, at first
constexpr float farthest = 400;  // units; then it begins anew

}  // namespace

void BallUiMainCustomization::Place(bool rolls) {
    isRolling = rolls;
    if (eye) eye->SetLocalPosition(PlaceOfEye());
    Object().Root().SetPosition({0, farBelow - betweenPlaces * static_cast<float>(places++ % 8), 0});
}

void BallUiMainCustomization::OnStart() {
    PlayerCustomizationDataManager* equipment = PlayerCustomizationDataManager::Instance();
    if (!equipment || !handler) return;
    equipment->OnBallChanged.Add(this, &BallUiMainCustomization::OnBallChanged);
    equipment->ShowOn(*handler);
}

void BallUiMainCustomization::OnBallChanged() {
    const auto skins = handler->GetEquippedItemsOfType(CustomizationTypes::Skin);
    if (!skins.empty() && skins.front()->ID() != shownSkin && skins.front()->Model && turning) {
        shownSkin = skins.front()->ID();
        turning->SetLocalEulerAngles(skins.front()->Model->AdditionalUiRotation);
    }
    MeshRenderer* mesh = handler->GetInChildren<MeshRenderer>();
    const std::shared_ptr<Material> material = mesh ? mesh->OwnMaterial() : nullptr;
    if (const std::shared_ptr<Texture> picture = material ? material->GetTexture(mainTexture) : nullptr)
        picture->SetMipBias(ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue("BallMipmapLevelOffgame", 0));

    const auto effects = handler->GetEquippedItemsOfType(CustomizationTypes::HoleEffect);
    const int effect = effects.empty() ? -1 : effects.front()->ID();
    if (std::exchange(shownEffect, effect) != effect && isRolling && Object().IsActive()) ShowHoleEffect();
}

void BallUiMainCustomization::ShowHoleEffect() {
    const std::optional<IOutfit::HoleEffect> effect = handler->EquippedHoleEffect();
    SceneObject* shown = effect ? Layout::Create(effect->particles) : nullptr;
    if (!shown) return;
    shown->SetPosition(Object().Position());
    shown->Destroy(effect->duration);
    pause = effect->duration;
}

void BallUiMainCustomization::Push(Vector2 pixels) {
    push = pixels;
}

void BallUiMainCustomization::OnFrame() {
    const float delta = FrameTime::Delta();
    if (turning && push.SquaredLength() > 0) {
        turning->SetRotation(Quaternion::Euler({push.y * speedmult, -push.x * speedmult, 0}) * turning->Rotation());
        push = push * std::pow(keptSpeed, delta * framesPerSecond);
    }
    if (MeshRenderer* mesh = handler ? handler->GetInChildren<MeshRenderer>() : nullptr;
        mesh && mesh->SharedMaterial() && mesh->SharedMaterial()->HasProperty(shift))
        mesh->OwnMaterial()->SetFloat(shift, shiftTime += delta * shiftPerSecond);

    pause -= delta;
    if (eye) eye->SetLocalPosition(Vector3::Lerp(eye->LocalPosition(), PlaceOfEye(), 1 - std::exp(-eyeSpeed * delta)));
    if (!isRolling || pause > 0) return;
    SceneObject& root = Object().Root();
    const float way = rollSpeed * delta;
    const float x = root.Position().x + way;
    root.SetPosition({x > farthest ? 0 : x, root.Position().y, root.Position().z});
    if (turning) turning->SetRotation(Quaternion::Euler({0, 0, -way / ballRadius * 57.29578f}) * turning->Rotation());
}

Vector3 BallUiMainCustomization::PlaceOfEye() const {
    if (!isRolling) return eyeClose;
    if (pause > 0.4f) return eyeForEffects;
    const auto trails = handler ? handler->GetEquippedItemsOfType(CustomizationTypes::Trail) : std::vector<const CustomizationItemData*>();
    return !trails.empty() && trails.front()->Model && trails.front()->Model->IsTrailRenderer ? eyeForTrails : eyeAtBall;
}
