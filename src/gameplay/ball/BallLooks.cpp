#include "gameplay/ball/BallLooks.h"

#include <cmath>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "core/scene/MonoEventsEngine.h"
#include "engine/objects/TypeInfo.h"
#include "engine/picture/Texture.h"
#include "engine/time/Clocks.h"
#include "gameplay/ball/BallCollision.h"
#include "gameplay/ball/BallSounds.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/ball/PlayerUiObject.h"
#include "gameplay/ball/ShadowManager.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/state/MatchState.h"
#include "gameplay/state/RoomsAbove.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "presentation/effects/EffectsManager.h"

REGISTER(BallLooks) {
    FIELDS(BallGfxTransform, ballContainer, trailsContainer, plainTrail, waterTrail, BallMesh, uiObjects, ShadowManager);
}

void BallLooks::OnWake() {
    player = Get<GolfPlayer>();
}

void BallLooks::OnStart() {
    if (StageManager* stage = StageManager::Instance()) stage->OnSceneMirroredModeChanged.Once(this, &BallLooks::OnMirrorChanged);
    if (GolfNetworkManager* connection = GolfNetworkManager::Instance())
        connection->OnConnectionStateChange.Do(this, [this](ConnectionEvaluatorState state) {
            const GameStatus* game = GameStatus::Instance();
            const GolfNetworkManager* link = GolfNetworkManager::Instance();
            if (link && link->IsReconnectEnabled() && game && game->IsMatchWithAllBots && player->IsBot())
                HoldStill(state != ConnectionEvaluatorState::Connected);
        });
    player->BallRigidbody().interpolate = true;  // everybody is seen to roll smoothly
}

// --- Where it is seen ---

Vector3 BallLooks::VisiblePlace() const {
    const Vector3 body = player->BallRigidbody().Object().Position();
    const auto above = [&](const Hole* hole) { return std::abs(body.y - (hole ? hole->CurrentLevelOffset() : 0)); };
    // The next hole counts while the ball still lies on the last one: in its cup, or where the time was up.
    const Hole *last = player->PrevHole(), *hole = player->CurrentHole();
    if (last && above(last) < above(hole)) hole = last;
    return body - Vector3::up * (hole ? hole->CurrentLevelOffset() : 0);
}

void BallLooks::ShowWhereItIs() {
    waitsForLink = isHeld = false;
    BallGfxTransform->SetPosition(VisiblePlace());
}

void BallLooks::OnLateFrame() {
    if (waitsForLink && !isHeld && !player->IsMoving()) {
        isHeld = true;
        player->Ground().SetEffectsEnabled(false);
        DisableTrail();
    }
    if (!isHeld) BallGfxTransform->SetPosition(VisiblePlace());
}

void BallLooks::HoldStill(bool hold) {
    if (hold) {
        waitsForLink = true;
        return;
    }
    const bool wasHeld = isHeld;
    ShowWhereItIs();
    player->Ground().SetEffectsEnabled(true);
    if (!wasHeld) return;
    if (player->IsMoving()) ResetTrails();
    if (player->IsInHoleTrigger()) HideBall();
}

void BallLooks::OnFrame() {
    // Some balls carry a pattern that drifts while they aren't aimed with.
    static const PropertyName shift = "_ShiftTime";
    constexpr float driftSpeed = 0.1f;
    const MatchState* match = MatchState::Instance();
    if (!BallMesh || (match && match->IsAiming)) return;
    const std::shared_ptr<Material> shared = BallMesh->SharedMaterial();
    if (!shared || !shared->HasProperty(shift)) return;
    const std::shared_ptr<Material> pattern = BallMesh->OwnMaterial();
    pattern->SetFloat(shift, pattern->GetFloat(shift) + FrameTime::Delta() * driftSpeed);
}

// --- Who is seen ---

void BallLooks::SetupPlayerGfx() {
    StageManager* stage = StageManager::Instance();
    const Hole* hole = player->CurrentHole();
    if (!hole) return SetupAllGfx(!stage);
    BallGfxTransform->SetPosition(VisiblePlace());
    if (player->IsPlayer()) {
        SetupAllGfx(true);
        ShowOthersOnThisHole();
        stage->SetupHolesGfx(hole->Id());
        return;
    }
    const GolfPlayer* local = LocalPlayer();
    SetupAllGfx(local && local->HoleCounter == player->HoleCounter && stage->isHoleVisible(hole->Id()));
}

const GolfPlayer* BallLooks::LocalPlayer() const {
    for (const GolfPlayer* one : World::Current().FindAll<GolfPlayer>())
        if (one->IsPlayer()) return one;
    return nullptr;
}

void BallLooks::ShowOthersOnThisHole() {
    for (GolfPlayer* other : World::Current().FindAll<GolfPlayer>()) {
        if (other == player.Get()) continue;
        BallLooks& looks = other->Looks();
        if (looks.holeEffect) looks.holeEffect->SetActive(false);
        if (looks.trail) looks.trail->Clear();
        const bool isHere = other->HoleCounter == player->HoleCounter && other->CurrentHole();
        if (isHere) looks.BallGfxTransform->SetPosition(looks.VisiblePlace());
        looks.SetupAllGfx(isHere);
    }
}

void BallLooks::SetupAllGfx(bool enabled) {
    areEffectsEnabled = enabled;
    BallGfxTransform->SetActive(enabled);
    if (ShadowManager) enabled ? ShadowManager->Enable() : ShadowManager->Disable();
    player->Ground().SetEffectsEnabled(enabled);
}

void BallLooks::SetGraphicElementsEnabled(bool enabled) {
    if (BallMesh) BallMesh->SetEnabled(enabled);
    if (uiObjects) uiObjects->Object().SetActive(enabled);
    isVisible = enabled;
    if (enabled)
        ResetTrails();
    else
        DisableTrail();
    player->Ground().DisableAllVfxs();
}

void BallLooks::ShowBall() {
    ballContainer->SetActive(true);
    ballContainer->SetRotation(Quaternion::identity);
    if (ShadowManager) ShadowManager->Enable();
}

void BallLooks::HideBall() {
    if (isHeld) return;
    ballContainer->SetActive(false);
    if (ShadowManager) ShadowManager->Disable();
    DisableTrail();
}

void BallLooks::SharpenBall() {
    const std::shared_ptr<Material> material = BallMesh ? BallMesh->SharedMaterial() : nullptr;
    if (const std::shared_ptr<Texture> picture = material ? material->GetTexture("_MainTex") : nullptr)
        picture->SetMipBias(ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue("BallMipmapLevelIngame", 0));
}

void BallLooks::OnMirrorChanged(bool mirrored) {
    const auto turn = [mirrored](SceneObject& object) {
        Vector3 scale = object.LocalScale();
        scale.x = mirrored ? -std::abs(scale.x) : std::abs(scale.x);
        object.SetLocalScale(scale);
    };
    if (BallMesh) turn(BallMesh->Object());
    if (uiObjects) turn(uiObjects->Object());
}

void BallLooks::OptimizeForEditor() {
    Optimized = true;
    DisableTrail();
    if (uiObjects) uiObjects->Object().SetActive(false);
}

// --- Trails ---

void BallLooks::InitializePlayerTrail() {
    if (!trailsContainer) return;
    for (TrailRenderer* worn : trailsContainer->GetAllInChildren<TrailRenderer>()) {
        const bool isOurs = (plainTrail && worn->Object().IsChildOf(*plainTrail)) || (waterTrail && worn->Object().IsChildOf(*waterTrail));
        if (isOurs) continue;
        trail = worn;
        if (plainTrail) plainTrail->SetActive(false);
        return;
    }
    if (!trail && plainTrail) trail = plainTrail->Get<TrailRenderer>();
}

void BallLooks::ResetTrails() {
    if (!trail || !isVisible || isHeld) return;
    trail->Clear();
    trail->Object().SetActive(true);
    trail->SetEnabled(true);
    trail->emitting = true;
}

void BallLooks::ResetTrailsSoon() {
    if (Object().IsActive()) Start(RestartTrails());
}

Routine BallLooks::RestartTrails() {
    co_await EndOfFrame();
    ResetTrails();
}

void BallLooks::DisableTrail() {
    if (trail) {
        trail->Clear();
        trail->emitting = false;
        trail->Object().SetActive(false);
    }
    SwitchWaterTrail(false);
}

void BallLooks::SwitchWaterTrail(bool on) {
    waterTrailEnd.Stop();
    if (waterTrail) waterTrail->SetActive(on);
}

void BallLooks::ShowWaterTrail(float seconds) {
    SwitchWaterTrail(true);
    waterTrailEnd = Start(EndWaterTrail(seconds));
}

Routine BallLooks::EndWaterTrail(float seconds) {
    co_await Seconds(seconds);
    if (waterTrail) waterTrail->SetActive(false);
}

void BallLooks::HideWaterTrail() {
    SwitchWaterTrail(false);
}

// --- Label, hole effect ---

void BallLooks::EnableDistanceText(bool show, double distance) {
    if (uiObjects) uiObjects->EnableDistanceText(show, distance);
}

/// The one that it wears, or the plain one.
void BallLooks::PlayHoleEffect(SceneObject& flag) {
    if (Optimized || !areEffectsEnabled || isHeld) return;
    const IOutfit* outfit = Get<IOutfit>();
    EffectsManager* effects = EffectsManager::Instance();
    const auto worn = outfit ? outfit->EquippedHoleEffect() : std::nullopt;
    holeEffect = worn && effects ? effects->AddEffect(worn->particles, flag.Position(), 1, worn->duration) : nullptr;
    if (!holeEffect) holeEffect = BallEffect(*player, "Fx_HoleIn", flag.Position() - BallGfxTransform->Position());
}
