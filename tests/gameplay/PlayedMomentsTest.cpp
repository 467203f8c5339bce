// What a finger and an eye meet in moments that come together seldom.
#include <gmock/gmock.h>

#include "engine/picture/ParticleSystem.h"
#include "gameplay/AimedMatch.h"
#include "gameplay/aim/UIPlayerBallAreaIndicator.h"
#include "gameplay/state/GameConstants.h"
#include "presentation/effects/EffectsManager.h"

TEST(PlayedMoments, ATapStopsASlowBallInARush) {
    for (const char* scene : {"forest_rush_lane", "desert_rush_slide", "snow_rush_run"}) {
        MatchWorld match(scene);
        match.game->state = GameStateTypes::PlayingRush;
        int slow = 0, stoppable = 0;
        for (float power : {0.15f, 0.25f, 0.35f, 0.45f, 0.55f, 0.65f, 0.75f}) {
            match.player->MoveToSpawnPoint();
            match.RunFor(0.1);
            match.player->OnShoot(power, match.player->LastLookDirection());
            for (int i = 0; i < 600 && !match.player->IsInHole; i++) {
                match.RunFrame(1.0 / 60);
                const RigidBody& ball = match.player->BallRigidbody();
                if (ball.IsKinematic()) break;
                if (ball.Velocity().Length() > match.player->Constants().SpeedThresholdForInputEnableOnTapInRush ||
                    !match.player->Ground().IsOnGround)
                    continue;
                slow++;
                stoppable += match.player->SpeedCheckForStopOnTap();
            }
        }
        EXPECT_GT(stoppable, slow / 3) << scene << ": a tap works in " << stoppable << " of " << slow << " frames with a slow ball";
    }
}

TEST(PlayedMoments, APictureThatWaitsForTheLinkIsStill) {
    MatchWorld match("forest_practice");
    SceneObject& effects = SceneObject::Create("Effects");
    effects.KeepAcrossScenes();
    effects.Add<EffectsManager>();
    BallLooks& looks = match.player->Looks();
    looks.HoldStill(true);
    match.RunFor(0.2);
    ASSERT_TRUE(looks.IsGfxFreezedForSilentReconnection());
    const Quaternion before = looks.ballContainer->Rotation();
    const size_t ofTheLand = World::Current().FindAll<ParticleSystem>().size();
    match.player->OnShoot(0.9f, Vector3::right);
    match.RunFor(0.6);
    EXPECT_GT(std::abs(Quaternion::Dot(before, looks.ballContainer->Rotation())), 0.999f) << "it turns on the spot";
    EXPECT_EQ(World::Current().FindAll<ParticleSystem>().size(), ofTheLand) << "it raises dust";
}

TEST(PlayedMoments, TheTimeOutOfAShootoutSwitchesTheFingerOff) {
    AimedMatch match("forest_shootout");
    InputBall& ball = AimedMatch::Finger();
    ball.OnInputDown({0, 0});
    ball.OnInputPressed({0, 900});
    match.player->CompleteShootout(true);
    EXPECT_FALSE(InputsManager::Instance()->IsInputEnable());
    EXPECT_FALSE(ball.IsDragging) << "cursor and guideline stay on the screen";
}

TEST(PlayedMoments, TheBallOfALuckyShotStopsOnce) {
    AimedMatch match("forest_practice");
    match.game->state = GameStateTypes::PlayingLuckyShot;
    match.player->InitializeThePlayer(0, "me");
    match.player->OnShoot(0.3f, Vector3::right);
    ASSERT_TRUE(match.UntilRest());
    match.RunFor(0.1);
    int stops = 0, rings = 0;
    match.player->Stopped.Do(&match.stage->Object(), [&] { stops++; });
    for (int i = 0; i < 300; i++) {
        // As LuckyShotGame does in each frame
        if (InputsManager::Instance()->IsInputEnable()) InputsManager::Instance()->SetInputEnabled(false);
        match.RunFrame(1.0 / 60);
        rings += UIPlayerBallAreaIndicator::IsCircleEnabled();
    }
    EXPECT_EQ(stops, 0);
    EXPECT_EQ(rings, 0);
}
