#pragma once

#include <unistd.h>

#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/data/Numbers.h"
#include "engine/objects/Layers.h"
#include "engine/physics/Physics.h"
#include "engine/time/Clocks.h"
#include "flow/start/DrivingRange.h"
#include "game/Game.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"

/// The game with a ball on the tee of one hole, for programs that tell course makers about it.
class Range {
public:
    /// Throws when there is no such hole. Time passes in steps of `frame`.
    Range(const std::string& hole, float frame, Game::Options options = {.show = Game::Show::Nothing})
        : frame(frame), playerFolder(std::filesystem::temp_directory_path() / ("range_" + std::to_string(getpid()))) {
        options.assets = ASSETS;
        options.playerFolder = playerFolder;
        options.course = hole;
        game.emplace(options);
        const DrivingRange* range = game->TheWorld().FindFirst<DrivingRange>();
        for (int frames = 0; !range->IsOpen() && frames < 600; frames++) Pass(frame);
        if (!range->IsOpen()) throw std::runtime_error("there is no hole " + hole);
    }
    ~Range() {
        game.reset();
        std::filesystem::remove_all(playerFolder);
    }

    World& TheWorld() { return game->TheWorld(); }
    static GolfPlayer& Player() { return *Match::Instance()->ThePlayer; }

    void Pass(float seconds) {
        for (float passed = 0; passed < seconds; passed += frame) {
            clocks.Advance(frame);
            game->RunFrameNow();
        }
    }
    /// Onto the ground at that x and z, which is not far above or below.
    static void PlaceBall(const Vector3& place) {
        const RayHit ground =
            Physics::Raycast({place + Vector3::up * 8, -Vector3::up}, 16, Layers::Mask("Ground", "Environment"), Triggers::Ignore);
        Player().MoveInstantly((ground ? ground.point : place) + Vector3::up * Player().BallRadius(), true, true);
    }

    const float frame;

private:
    std::string playerFolder;
    ManualClocks clocks;
    std::optional<Game> game;
};

inline float ToNumber(const char* word) {
    return Numbers::ParseSingle(word).value_or(0);
}
