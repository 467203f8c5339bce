#include "customization/looks/ClubModel.h"

#include <algorithm>
#include <cmath>

#include "config/TerrainType.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/CharacterCustomizationHandler.h"
#include "engine/time/Clocks.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/state/MatchState.h"

REGISTER(ClubModel) {
    FIELDS(mesh, beside, mostDrawnBack, swing, follow);
}

namespace {

constexpr float atTheBall = 0.17f;   // behind its middle when it is struck
constexpr float usualSwing = 0.35f;  // of those whose aim isn't seen
constexpr float growth = 9;          // of its size in a second
constexpr float wayOn = 0.45f;       // past the ball
constexpr float armLength = 0.95f;   // it swings around a point that far above the ground

}  // namespace

void ClubModel::OnStart() {
    player = Object().GetInParents<GolfPlayer>();
    bag = Get<CharacterCustomizationHandler>();
    if (player) player->Shot.Once(this, &ClubModel::OnShot);
    mesh->Object().SetActive(false);
}

void ClubModel::OnShot() {
    if (!player->Looks().ballContainer->IsActive()) return;
    if (doing != Doing::Aiming) drawnBack = usualSwing;
    doing = Doing::Striking;
    ball = player->Looks().VisiblePlace();
    time = 0;
    TakeFromBag();
}

void ClubModel::OnLateFrame() {
    if (!player || !bag) return;
    if (doing == Doing::Striking) return Strike(FrameTime::Delta());
    const bool isAiming = Aim();
    size = std::clamp(size + (isAiming ? growth : -growth) * FrameTime::Delta(), 0.0f, 1.0f);
    if (size > 0)
        Place(drawnBack, beside, size);
    else if (std::exchange(doing, Doing::Nothing) != Doing::Nothing)
        mesh->Object().SetActive(false);
}

bool ClubModel::Aim() {
    if (!player->IsPlayer()) return false;
    if (!gesture && InputsManager::Instance()) gesture = InputsManager::Instance()->InputBall;
    if (!gesture || !(gesture->IsDragging || gesture->IsShooting) || gesture->CurrentShootPower <= 0) return false;
    if (std::exchange(doing, Doing::Aiming) == Doing::Nothing) TakeFromBag();
    ball = player->Looks().VisiblePlace();
    direction = gesture->CurrentDirection.Flat().Normalized();
    drawnBack = atTheBall + mostDrawnBack * gesture->CurrentShootPower;
    return true;
}

void ClubModel::Strike(float seconds) {
    if (time == 0 && !player->IsPlayer()) {  // the ball has its speed by now
        const Vector3 speed = player->BallRigidbody().Velocity();
        if (speed.SquaredLength() > 0) direction = speed.Flat().Normalized();
    }
    time += seconds;
    if (time >= swing + follow) {
        doing = Doing::Nothing;
        size = 0;
        mesh->Object().SetActive(false);
        return;
    }
    const float down = std::min(time / swing, 1.0f), on = std::max(time - swing, 0.0f) / follow;
    const float back = Scalar::Lerp(drawnBack, atTheBall, down * down) - wayOn * on * (2 - on);
    Place(back, beside * (1 - down), std::min(1.0f, 2 - 2 * on));
}

void ClubModel::Place(float back, float aside, float newSize) {
    mesh->Object().SetActive(true);
    SceneObject& club = mesh->Object();
    const Vector3 right = Vector3::Cross(Vector3::up, direction);
    const float angle = std::asin(std::clamp((back - atTheBall) / armLength, -0.9f, 0.9f));
    const float lifted = armLength * (1 - std::cos(angle)) - player->BallRadius();
    club.SetPosition(ball - direction * back + right * aside + Vector3::up * lifted);
    club.SetRotation(Quaternion::LookRotation(direction) * Quaternion::Euler({angle / Scalar::degreesToRadians, 0, 0}));
    club.SetLocalScale(Vector3{1, 1, 1} * newSize);
}

void ClubModel::Wear(MeshRenderer& mesh, const std::string& tag) {
    mesh.SetMesh(Mesh::Load("clubs/" + tag + ".mesh"));
    if (const std::shared_ptr<Material> head = mesh.OwnMaterial()) head->SetTexture("_MainTex", Texture::Load("clubs/" + tag + ".png"));
}

void ClubModel::TakeFromBag() {
    const MatchState* match = MatchState::Instance();
    const TerrainType terrain = match ? match->CurrentSelectedTerrainType : TerrainType::Grass;
    const ClubsManager* clubs = ClubsManager::Instance();
    if (!clubs) return;
    for (int id : bag->GetEquippedItems()) {
        const ClubConfig* club = clubs->GetUsableClubConfig(id);
        if (!club || club->Terrain != terrain || club->Tag == shown) continue;
        shown = club->Tag;
        Wear(*mesh, shown);
    }
}
