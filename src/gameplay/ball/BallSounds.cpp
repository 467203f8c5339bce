#include "gameplay/ball/BallSounds.h"

#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/GolfPlayer.h"
#include "presentation/audio/AudioRequestsManager.h"
#include "presentation/effects/EffectsManager.h"

SoundSource* BallSound(const GolfPlayer& player, std::string_view clip, float pitchRange, float ownVolume, float otherVolume) {
    const BallLooks& looks = player.Looks();
    if (!AudioRequestsManager::Instance || looks.IsGfxFreezedForSilentReconnection()) return nullptr;
    return AudioRequestsManager::Instance->Request3DSound(*looks.BallGfxTransform, clip, pitchRange, 1,
                                                          player.IsPlayer() ? ownVolume : otherVolume);
}

SceneObject* BallEffect(const GolfPlayer& player, std::string_view name, const Vector3& offset, float scale) {
    const BallLooks& looks = player.Looks();
    if (looks.Optimized || !looks.AreEffectsEnabled() || looks.IsGfxFreezedForSilentReconnection() || !EffectsManager::Instance())
        return nullptr;
    return EffectsManager::Instance()->AddEffect(name, looks.BallGfxTransform->Position() + offset, scale);
}
