#include "engine/physics/Contact.h"
#include "gameplay/ball/GolfPlayer.h"
#include "luckyshot/LuckyShotManager.h"

/// Around the course of a lucky shot: a ball that comes here is lost.
class RespawnTriggerLuckyShot final : public Component, public TriggerReceiver {
public:
    void OnTriggerEnter(Collider& other) override {
        LuckyShotManager* manager = LuckyShotManager::Instance();
        if (manager && GolfPlayer::Of(other)) manager->Game().OnBallLost();
    }
};

REGISTER(RespawnTriggerLuckyShot) {}
