// What another player's client tells of its ball.
#include <limits>

#include "MatchWorld.h"
#include "gameplay/match/Match.h"
#include "net/GolfNetworkManager.h"
#include "net/link/BaseCallbackHandler.h"
#include "protocol/Match.h"
#include "protocol/Message.h"

namespace {

constexpr std::uint32_t otherId = 2;

golf::req Shot(const golf::vector& velocity, const golf::vector& position) {
    golf::req message = golf::Message<golf::req::shot_taken>({.match_id = otherId, .velocity = velocity, .position = position});
    return message;
}
golf::req Stop(const std::string& position) {
    golf::req message = golf::Message<golf::req::stop_moving>({.match_id = otherId, .position = position});
    return message;
}

}  // namespace

TEST(Others, MoveTheirBallsOnlyWithNumbersThatCanBeTrue) {
    MatchWorld world("forest_practice");
    Match& match = SceneObject::Create("Match").Add<Match>();
    match.ThePlayer = world.player;
    match.GolfPlayerTemplate = "golfPlayer";
    SceneObject::Create("Network").Add<GolfNetworkManager>();
    golf::golf_player player;
    player.id = otherId;
    GolfPlayer& other = match.AddPlayer(player);
    other.MoveToSpawnPoint();
    world.RunFor(0.1);
    const Vector3 tee = other.BallRigidbody().Position();
    const golf::vector good{.x = tee.x, .y = tee.y, .z = tee.z};

    TaskQueue tasks;
    NetworkManager network(tasks);
    CallbackHandlers handlers;
    handlers.CreateAll(network);
    constexpr double infinite = std::numeric_limits<double>::infinity(), none = std::numeric_limits<double>::quiet_NaN();
    for (const golf::req& message : {Shot({.x = none}, good), Shot({.z = -infinite}, good), Shot({.z = 10'000}, good),
                                     Shot({.z = 5}, {.y = 1e300}), Stop("0_nan_1"), Stop("1_2"), Stop("0_0_-10000"), Stop("")}) {
        network.OnServerMessageResponse(message);
        world.RunFor(0.05);
        EXPECT_EQ(other.BallRigidbody().Position(), tee);
        EXPECT_TRUE(other.BallRigidbody().IsKinematic());
        EXPECT_EQ(other.ShotsCount(), 0);
    }

    network.OnServerMessageResponse(Shot({.z = 5}, good));
    world.RunFor(0.5);
    EXPECT_EQ(other.ShotsCount(), 1);
    EXPECT_GT(other.BallRigidbody().Position().z, tee.z + 1);
    network.OnServerMessageResponse(Stop("1.00_" + std::to_string(tee.y) + "_3.00"));
    world.RunFor(0.1);
    EXPECT_NEAR(other.BallRigidbody().Position().x, 1, 0.01f);
}
