/*
 * Loads one hole of the configuration with its match and player, and imitates the finger that
 * plays it. The constructor returns when the hole has come and the ball has had time to settle at
 * the start. After that DrawBack puts the finger down and leaves it there, LetGo lifts it where it
 * was left, and UntilRest waits for the ball. The match, stage and input are reached through their
 * shared instances, so the static methods need a constructed hole too.
 */
#pragma once

#include <chrono>
#include <thread>

#include "config/BuiltInConfiguration.h"
#include "config/ConfigurationHandlers.h"
#include "content/packs/PackFiles.h"
#include "engine/device/Input.h"
#include "engine/physics/Collider.h"
#include "engine/sound/Sound.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/BallCollision.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/CourseLayers.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/match/Match.h"
#include "matchview/camera/CameraManager.h"
#include "ui/UiWorld.h"

/// A hole with everything that a match is played with, and a finger to play it; no server and no menus.
class PlayedHole : public UiWorld {
public:
    explicit PlayedHole(int id, int width = 720, int height = 1280) : UiWorld(width, height) {
        UseBuiltInConfiguration();
        CourseLayers::Define();
        Sound::LoadFolder(ASSETS "/sounds");
        // Assets and layout folders come first, since the match is created from a layout by its
        // name.
        for (const char* folder : {"/data", "/graphs"}) Assets::LoadFolder(ASSETS + std::string(folder));
        for (const char* folder : {"/scenes", "/courses"}) Layout::AddFolder(ASSETS + std::string(folder));
        PackFiles::AddUnpackedCourses();

        Layout::Create("match");
        const HoleConfig* hole = ConfigurationHandlers::Current().HolesConfigs->GetHoleConfig(id);
        // Must come before the configuration is read through the pointer below.
        Expect(hole != nullptr, "a hole of the configuration");
        Player().InitializeThePlayer(1, "me");
        StageManager::Instance()->Load(hole->EnvironemntId, {id});
        // Colliders are built on the side, in real time. Waiting for them before each frame keeps
        // the limit of 100 frames from running out on a slow machine.
        for (int frames = 0; !StageManager::Instance()->HoleLoaded && frames < 100; ++frames) {
            while (MeshCollider::IsBuildingAhead()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            RunFrame();
        }
        Expect(StageManager::Instance()->HoleLoaded, "the hole didn't come");
        // The start positions belong to the loaded hole, so the players are moved after it has
        // come.
        Match::Instance()->MovePlayersToStartPositionInCurrentHole();
        RunFor(0.5);
    }

    static GolfPlayer& Player() { return *Match::Instance()->ThePlayer; }
    static Vector2 Ball() { return AimedBall::OnScreen(Player()); }
    static Vector3 Place() { return Player().BallRigidbody().Object().Position(); }

    /// The finger takes the ball and draws back: part of the full way, and degrees from straight down, clockwise.
    void DrawBack(float part, float aside = 0, int frames = 12) {
        const Vector2 ball = Ball();
        const float turn = aside * Scalar::degreesToRadians;
        // Screen y grows upwards: 0 degrees gives (0, -1), straight down, and 90 gives (-1, 0), to
        // the left. The ball's place is taken once, before the touch, so the way stays straight if
        // the view moves.
        const Vector2 way = Vector2(-std::sin(turn), -std::cos(turn)) * (part * InputsManager::Instance()->InputBall->FullPowerDistance());
        Input::FeedTouch(TouchPhase::Began, ball);
        RunFrame();
        // The finger moves in equal steps, one a frame; with 12 frames the third step is a quarter
        // of the way.
        for (int i = 1; i <= frames; ++i) {
            finger = ball + way * (static_cast<float>(i) / static_cast<float>(frames));
            Input::FeedTouch(TouchPhase::Moved, finger);
            RunFrame();
        }
    }
    void LetGo() {
        Input::FeedTouch(TouchPhase::Ended, finger);
        RunFrame();
    }
    /// False when the ball still moves after so many seconds.
    bool UntilRest(double seconds = 12) {
        // A ball that was just hit may not count as moving yet, and would be taken for one at
        // rest.
        RunFor(0.3);
        for (double passed = 0; passed < seconds; passed += 1.0 / 60) {
            if (!Player().IsMoving()) return true;
            RunFrame();
        }
        return false;
    }

private:
    // Where DrawBack last moved the finger; LetGo lifts it there.
    Vector2 finger;
};
