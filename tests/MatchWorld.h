#pragma once

#include <functional>

#include "GameOfTest.h"
#include "engine/canvas/CanvasAssets.h"
#include "gameplay/ball/BallCollision.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/BallPhysics.h"
#include "gameplay/ball/BallRespawn.h"
#include "gameplay/ball/ClubStatHandler.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/CourseWorld.h"
#include "gameplay/state/MatchState.h"

/// One built hole and the local player on its tee. Nobody else, no server, no screens.
///
///     MatchWorld match("forest_practice");
///     match.player->OnShoot(0.5f, Vector3::forward);
///     match.UntilRest();
///
/// Without a MatchState, which a test may add, shots fly exactly as they are aimed, and the cup ends nothing.
class MatchWorld : public CourseWorld {
public:
    explicit MatchWorld(std::string_view scene) {
        CanvasAssets::Load();
        game = &stage->Object().Add<GameOfTest>();
        game->state = GameStateTypes::Playing;
        Play(scene);
    }

    /// Another hole, from its tee.
    void Play(std::string_view scene) {
        const HoleConfig* config = ConfigurationHandlers::Current().HolesConfigs->GetHoleConfigBySceneName(scene);
        Expect(config != nullptr, "no hole of that name is configured");
        hole = &Load(config->EnvironemntId, {config->ID});
        if (!player) player = &AddPlayer();
        player->HoleCounter = 0;
        player->InitializeThePlayer(1, "me");
        RunFrame();
        player->MoveToSpawnPoint();
        RunFor(0.1);
    }

    static GolfPlayer& AddPlayer() {
        const LogCapture withoutRoomsAbove;  // some of its parts belong to them
        SceneObject* object = Layout::Create("golfPlayer");
        Expect(object != nullptr, "the participant's template is missing");
        object->KeepAcrossScenes();
        return *object->Get<GolfPlayer>();
    }

    Vector3 Ball() const { return player->BallRigidbody().Position(); }
    void PlaceBall(const Vector3& place) { player->MoveInstantly(place, true, true); }

    /// False when the ball still moves after so many seconds. It also rests in the cup.
    bool UntilRest(double seconds = 15, double frame = 1.0 / 50) {
        for (double passed = 0; passed < seconds; passed += frame) {
            RunFrame(frame);
            const bool isBack = !player->Respawn().IsRespawning();
            if (player->IsInHole || (isBack && player->BallRigidbody().IsKinematic())) return true;
        }
        return false;
    }

    MatchState& AddMatch() {
        SceneObject& object = SceneObject::Create("MatchState");
        object.KeepAcrossScenes();
        return object.Add<MatchState>();
    }

    Ref<GameOfTest> game;
    Ref<GolfPlayer> player;
    Ref<Hole> hole;
};
