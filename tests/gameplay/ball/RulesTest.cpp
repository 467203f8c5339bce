// What a participant may do, and what others tell of its ball.

#include <gmock/gmock.h>

#include "MatchWorld.h"
#include "config/Sheets.h"
#include "config/TerrainType.h"
#include "engine/physics/Physics.h"
#include "engine/storage/Settings.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "gameplay/ball/BallPowerHandler.h"
#include "gameplay/ball/BallPowerManager.h"
#include "gameplay/ball/PlayerHoleMagnet.h"
#include "gameplay/state/GameConstants.h"
#include "gameplay/state/TerrainTypeUtil.h"

namespace {

constexpr const char* practice = "forest_practice";

/// Counts what a participant tells.
struct Heard : Tracked {
    explicit Heard(GolfPlayer& player) {
        player.Stopped.Do(this, [this] { stops++; });
        player.Spawned.Do(this, [this](const Vector3&) { spawns++; });
        player.OnShootoutCompletedEvent.Do(this, [this](std::uint32_t) { shootouts++; });
    }
    int stops = 0, spawns = 0, shootouts = 0;
};

/// Whatever the height of this place.
void PutOnGround(MatchWorld& match, const Vector3& place) {
    const RayHit ground = Physics::Raycast({place + Vector3::up * 3, -Vector3::up}, 6, CourseLayers::Ground(), Triggers::Ignore);
    match.PlaceBall(ground.point + Vector3::up * match.player->BallRadius());
}

}  // namespace

TEST(Participant, ShootsOnlyWhenItsBallLiesAndTheMatchAllowsIt) {
    MatchWorld match(practice);
    MatchState& state = match.AddMatch();
    state.IsInputEnable = true;
    GolfPlayer& player = *match.player;
    EXPECT_TRUE(player.CanShoot());
    state.IsInCountDown = true;
    EXPECT_FALSE(player.CanShoot());
    state.IsInCountDown = state.IsInputEnable = false;
    EXPECT_FALSE(player.CanShoot());
    EXPECT_TRUE(player.BotCanShoot()) << "bots have no finger";
    state.IsInputEnable = true;

    player.SetIsMagnetized(true);
    EXPECT_FALSE(player.CanShoot());
    player.SetIsMagnetized(false);
    EXPECT_FALSE(player.CanShoot()) << "awake until it is stopped";
    player.StopMoving(true, true, true);
    EXPECT_TRUE(player.CanShoot());
}

TEST(Participant, ABallThatHangsSomewhereRestsInTheEnd) {
    MatchWorld match(practice);
    GolfPlayer& player = *match.player;
    match.PlaceBall(match.Ball() + Vector3::up);
    match.RunFor(0.1);
    player.BallRigidbody().SetKinematic(false);
    player.BallRigidbody().useGravity = false;  // as if on an edge: nothing below, and no way down
    match.RunFor(0.5);
    EXPECT_FALSE(player.BallRigidbody().IsKinematic());
    match.RunFor(0.7);
    EXPECT_TRUE(player.BallRigidbody().IsKinematic());
}

TEST(Participant, TheBallOfAnotherEndsWhereItsClientSays) {
    MatchWorld match(practice);
    GolfPlayer& other = MatchWorld::AddPlayer();
    other.InitializeOpponentData(7, "Vera", "long id", 0);
    match.RunFrame();
    other.MoveToSpawnPoint();
    match.RunFor(0.1);
    const Vector3 start = other.BallRigidbody().Position();
    other.OnShootFromNetwork({0, 0, 3}, start);
    match.RunFor(4);
    EXPECT_FALSE(other.BallRigidbody().IsKinematic()) << "nobody here knows when it stops";
    EXPECT_GT(other.BallRigidbody().Position().z, start.z + 1);
    other.MoveInstantly(start + Vector3(1, 0, 4), false, true);
    match.RunFor(0.1);
    EXPECT_TRUE(other.BallRigidbody().IsKinematic());
    EXPECT_LT(Vector3::Distance(other.BallRigidbody().Position(), start + Vector3(1, 0, 4)), 0.001f);
    EXPECT_EQ(other.ShotsCount(), 1);
}

TEST(Participant, ALostBallComesBackToWhereItWasHit) {
    MatchWorld match(practice);
    GolfPlayer& player = *match.player;
    const Vector3 tee = match.Ball();
    player.OnShoot(0.4f, Vector3::forward);
    match.RunFor(0.3);
    Heard heard(player);
    player.Respawn().RespawnToLastShootPointDelayed(0.5f);
    match.RunFor(0.2);
    EXPECT_GT(match.Ball().z, tee.z + 1) << "it rolls on for a moment";
    player.Respawn().RespawnToLastShootPointDelayed(1);  // it hits something else out there
    match.RunFor(0.5);
    EXPECT_EQ(match.Ball(), tee);
    EXPECT_EQ(heard.spawns, 1);
    EXPECT_EQ(heard.stops, 1);
    EXPECT_FALSE(player.Respawn().IsRespawning());

    player.OnShoot(0.4f, Vector3::forward);
    player.Respawn().RespawnToLastShootPointDelayed(0.5f);
    player.Respawn().Cancel();
    match.RunFor(1);
    EXPECT_GT(match.Ball().z, tee.z + 1);
}

TEST(Participant, HasOneShotInAShootout) {
    MatchWorld match("forest_shootout");
    MatchState& state = match.AddMatch();
    state.IsInputEnable = true;
    state.ShootoutData = ShootoutInfo{.stakes = {1, 2}, .rankInfo = {{.PlayerId = 1}}};
    GolfPlayer& player = *match.player;
    player.MoveToSpawnPoint();
    match.RunFor(0.1);
    EXPECT_FALSE(player.HoleMagnet().IsEnabled());
    const double before = player.GetFlagDistance();
    Heard heard(player);
    player.OnShoot(0.4f, Vector3::forward);
    EXPECT_TRUE(match.UntilRest());
    match.RunFor(0.1);
    EXPECT_TRUE(player.HasCompletedShootout());
    EXPECT_EQ(heard.shootouts, 1);
    EXPECT_LT(player.GetFlagDistance(), before);
    EXPECT_FALSE(player.CanShoot());
}

TEST(Participant, FliesOutOfTheSandInAnArc) {
    MatchWorld match(practice);
    GolfPlayer& player = *match.player;
    const Vector3 rolled = player.GetInitialVelocity(0.5f, Vector3::forward);
    EXPECT_NEAR(rolled.z, 34.2f * (0.5f - 0.35f * 0.25f), 0.01f);
    player.Ground().SetStartsFromSand();
    const Vector3 flown = player.GetInitialVelocity(0.5f, Vector3::forward);
    EXPECT_NEAR(flown.y, flown.z, 0.01f) << "45 degrees";
    EXPECT_NEAR(flown.Length(), rolled.Length() * 0.62f, 0.01f);
}

TEST(BallPowers, AreKeptUsedAndForgotten) {
    TestWorld world;
    HandlersFor sheets(R"({"perksList": [{"id": 9000, "name": "sand"}, {"id": 9001, "name": "ice"}]})");
    ConfigurationHandlers::Current().BallPowersConfigs = sheets.BallPowersConfigs;
    const TemporaryPlayerFolder folder;
    Settings::Player().SetText("savedEquppedStringIDS", "9001,x,9000,");
    BallPowerManager& powers = SceneObject::Create("Powers").Add<BallPowerManager>();
    powers.initialize();
    EXPECT_TRUE(powers.GetEquippedBallPowers().empty());
    powers.SetBallPowerQuantity(9000, 2);
    ASSERT_EQ(powers.GetEquippedBallPowers().size(), 2u);
    EXPECT_EQ(powers.GetEquippedBallPowers()[0]->Id, 9001);
    EXPECT_EQ(Settings::Player().GetText("savedEquppedStringIDS"), "9001,9000,");
    EXPECT_FALSE(powers.Equip(9000)) << "it is already";
    EXPECT_TRUE(powers.ConsumeBallPower(9000));
    EXPECT_EQ(powers.GetBallPower(9000)->Quantity, 1);
    EXPECT_FALSE(powers.ConsumeBallPower(9001)) << "none is left";
    EXPECT_EQ(powers.GetBallPower(1), nullptr);
}

/// A match is formed while the menus are still up. Practice and lucky shots use none up.
TEST(BallPowers, ComeAlongIntoMatchesOnly) {
    MatchWorld match(practice);
    BallPowerManager& powers = SceneObject::Create("Powers").Add<BallPowerManager>();
    powers.initialize();
    powers.SetBallPowerQuantity(9000, 1);
    powers.Equip(9000);
    match.game->state = GameStateTypes::Menu;
    for (const bool isMatch : {true, false}) {
        match.game->IsStartedPlaying = isMatch;
        match.player->InitializeThePlayer(1, "me");
        EXPECT_EQ(match.player->GetInChildren<BallPowerHandler>()->Count(), isMatch ? 1 : 0);
    }
}

TEST(BallPowers, CarryABallThroughSand) {
    MatchWorld match("forest_twin_ponds");
    const Vector3 before = match.hole->Object().Position() + Vector3{3.2f, 0, 37.5f};  // a bunker lies 5 units farther on
    const auto roll = [&](bool hasPower) {
        match.player->MoveToSpawnPoint();
        PutOnGround(match, before);
        match.RunFor(0.1);
        if (hasPower) match.player->GetInChildren<BallPowerHandler>()->Equip(std::make_unique<BallPowerSandMan>());
        match.player->OnShoot(0.3f, Vector3::forward);
        EXPECT_TRUE(match.UntilRest());
        return match.Ball().z;
    };
    EXPECT_GT(roll(true), roll(false) + 1);
}

TEST(BallPowers, DrawABallThatIsNearTheCup) {
    MatchWorld match(practice);
    const auto wayLeft = [&](float distance, bool hasPower) {
        match.player->MoveToSpawnPoint();
        PutOnGround(match, match.hole->GetHolePos() - Vector3::forward * distance);
        match.RunFor(0.1);
        if (hasPower) match.player->GetInChildren<BallPowerHandler>()->Equip(std::make_unique<BallPowerMagnet>());
        match.player->OnShootFromNetwork({0, 0, 1}, match.Ball());
        match.RunFor(0.5);
        return match.hole->GetHolePos().z - match.Ball().z;
    };
    EXPECT_LT(wayLeft(2.5f, true), wayLeft(2.5f, false) - 0.3f);
    EXPECT_FLOAT_EQ(wayLeft(4, true), wayLeft(4, false));
}

TEST(TerrainTypeUtil, NamesTerrainsForEvents) {
    EXPECT_EQ(TerrainTypeUtil::GetAnalyticsTag(TerrainType::HighGrass), "high_grass");
    EXPECT_EQ(TerrainTypeUtil::GetAnalyticsTag(TerrainType::Sakura), "sakura");
    EXPECT_EQ(TerrainTypeUtil::GetAnalyticsTag(static_cast<TerrainType>(12)), "12");
}
