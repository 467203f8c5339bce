#include "gameplay/ball/BallRespawn.h"

#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/BallSounds.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/Hole.h"
#include "gameplay/state/MatchState.h"
#include "gameplay/state/RoomsAbove.h"
#include "presentation/audio/GameAudioManager.h"
#include "ui/popups/UIFlyersRequestsManager.h"
#include "ui/screens/UIFader.h"

REGISTER(BallRespawn) {}

namespace {

UIFader* Fader() {
    return UIManager::Instance ? UIManager::Instance->Fader.Get() : nullptr;
}

}  // namespace

void BallRespawn::OnWake() {
    player = Get<GolfPlayer>();
}

void BallRespawn::RespawnToLastShootPointDelayed(float seconds) {
    if (player->IsInShootoutHole()) {
        if (player->HasCompletedShootout()) return;
        player->OnShootoutCompleted();
        if (player->IsPlayer()) {
            if (UIFlyersRequestsManager* flyers = UIFlyersRequestsManager::Instance())
                flyers->RequestInGameFlyerShow("UIFlyerShootoutMiss");
            BallSound(*player, "lucky_ball_out");
        }
    }
    if (waitingToRespawn && respawnRoutine && seconds <= 0 && player->IsPlayerOrBot()) {
        respawnRoutine.Stop();
        respawnRoutine = Start(Respawn(seconds));
    } else if (!isRespawning && (player->IsPlayerOrBot() || player->IsInShootoutHole())) {
        respawnRoutine = Start(Respawn(seconds));
    }  // where others come back, their own client says
}

Routine BallRespawn::Respawn(float delay) {
    isRespawning = waitingToRespawn = true;
    const bool isShootout = player->IsInShootoutHole();
    Vector3 target = player->lastSavedPos;
    if (!isShootout) {
        if (player->IsPlayer()) ShowLoss();
        for (float waited = 0; waited < delay; waited += FrameTime::Delta()) co_await NextFrame();
        target = player->lastSavedPos;
        if (player->IsPlayer()) Flash();
    } else {
        const Hole* hole = player->CurrentHole();
        const SpawnPoint* spawnPoint = hole ? hole->GetSpawnPoint(player->StartPositionID) : nullptr;
        if (player->IsPlayer() && MatchState::Instance() && spawnPoint)
            player->PutPlayerOnGroundFromSpawnPointPosition(spawnPoint->Object().Position());
        target = player->BallRigidbody().Position();
    }
    RespawnToPosition(target);
    co_await EndOfFrame();
    isRespawning = false;
}

/// Otherwise there is only a flash, and nobody knows why.
void BallRespawn::ShowLoss() {
    if (IMatchCamera* camera = RoomAbove<IMatchCamera>()) camera->StayBehind();
    if (UIFlyersRequestsManager* flyers = UIFlyersRequestsManager::Instance()) flyers->RequestInGameFlyerShow("UIFlyerLostBall");
}

void BallRespawn::Flash() {
    if (GameAudioManager::Instance && !player->Looks().IsGfxFreezedForSilentReconnection())
        GameAudioManager::Instance->PlaySound("outbound", {.volume = 0.25f});
    if (UIFader* fader = Fader()) {
        fadingForRespawn = true;
        fader->FadeIn(0, Color::white);
    }
}

void BallRespawn::RespawnToPosition(const Vector3& position) {
    waitingToRespawn = false;
    BallLooks& looks = player->Looks();
    looks.DisableTrail();
    if (player->IsPlayerOrBot()) {
        player->isInForceTrigger = player->isMagnetized = player->isInMovingArea = player->IsInHole = false;
        player->BallRigidbody().SetPosition(position);
        looks.ShowBall();
        player->StopMoving(false, false, false);
    }
    if (player->IsPlayer()) {
        if (IMatchCamera* camera = RoomAbove<IMatchCamera>()) camera->SnapInstantly();
        if (UIFader* fader = Fader(); fader && std::exchange(fadingForRespawn, false)) fader->FadeOut(0.5f, Color::white);
    }
    looks.ResetTrailsSoon();
    player->Spawned.Raise(player->lastLookDirection);
}

void BallRespawn::Cancel() {
    isRespawning = waitingToRespawn = false;
    respawnRoutine.Stop();
    if (!std::exchange(fadingForRespawn, false)) return;
    if (UIFader* fader = Fader()) fader->ClearFade();
}
