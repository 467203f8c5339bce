// A ball on the practice hole, from the shot to its rest.

#include <gmock/gmock.h>

#include "MatchWorld.h"
#include "engine/objects/Asset.h"
#include "engine/objects/Layers.h"
#include "engine/physics/Collider.h"
#include "gameplay/state/GameConstants.h"
#include "gameplay/state/MatchState.h"
#include "gameplay/state/RoomsAbove.h"
#include "presentation/effects/EffectsManager.h"

namespace {

constexpr const char* practice = "forest_practice";

TEST(Ball, LiesReadyOnItsTee) {
    MatchWorld match(practice);
    EXPECT_TRUE(match.player->CanShoot());
    EXPECT_TRUE(match.player->Ground().IsOnGround);
    EXPECT_NEAR(match.Ball().y, match.hole->GetSpawnPoint(0)->Object().Position().y + match.player->BallRadius(), 0.02f);
}

TEST(Ball, RollsAsFarAsItsClubReaches) {
    struct Case {
        int club;
        float power, least, most;
    };
    MatchWorld match(practice);
    for (auto [club, power, least, most] : {Case{1, 0.2f, 5.5f, 7}, Case{1, 0.5f, 16, 20}, Case{5, 0.5f, 20, 26}}) {
        SCOPED_TRACE(testing::Message() << "club " << club << ", power " << power);
        match.player->MoveToSpawnPoint();
        match.RunFor(0.1);
        match.player->PlayerClubStatHandler().SetClubConfig(ClubStatType::Power, club - 1);
        const Vector3 start = match.Ball();
        match.player->OnShoot(power, Vector3::forward);
        EXPECT_TRUE(match.UntilRest());
        const float way = Vector3::Distance(start, match.Ball());
        EXPECT_GE(way, least);
        EXPECT_LE(way, most);
        EXPECT_NEAR(match.Ball().x, start.x, 0.3f) << "it rolls straight";
    }
}

TEST(Ball, EndsAtTheSamePlaceAtAnyFrameRate) {
    MatchWorld match("forest_brook");
    const auto shoot = [&](const std::function<double(int)>& lengthOfFrame) {
        match.player->MoveToSpawnPoint();
        match.RunFor(0.2);
        match.player->OnShoot(0.8f, Vector3(0.35f, 0, 1).Normalized());
        for (int frame = 0; frame < 2000 && !match.player->BallRigidbody().IsKinematic(); ++frame) match.RunFrame(lengthOfFrame(frame));
        return match.Ball();
    };
    const Vector3 at60 = shoot([](int) { return 1.0 / 60; });
    const Vector3 at30 = shoot([](int) { return 1.0 / 30; });
    const Vector3 uneven = shoot([](int frame) { return 0.004 + 0.007 * (frame * 7 % 11); });
    EXPECT_EQ(at60, at30);
    EXPECT_EQ(at60, uneven);
}

TEST(Ball, FeelsAKindOfGroundThatOnlyAFileKnows) {
    MatchWorld match(practice);
    const Vector3 tee = match.Ball();
    SceneObject& zone = SceneObject::Create("Zone");
    zone.layer = *Layers::Find("Ground");
    zone.SetPosition(tee + Vector3::forward * 5);
    BoxCollider& box = zone.Add<BoxCollider>();
    box.SetSize({4, 1, 4});
    box.SetTrigger(true);
    const auto roll = [&] {
        match.player->MoveToSpawnPoint();
        match.RunFor(0.1);
        match.player->OnShoot(0.25f, Vector3::forward);
        EXPECT_TRUE(match.UntilRest());
        return match.Ball().z - tee.z;
    };
    const float onGrass = roll();
    Assets::LoadText(R"(<assets><GroundKind name="Mud" terrain="Grass" drag="4"/></assets>)", "mud.xml");
    zone.tag = "Mud";
    EXPECT_LT(roll(), onGrass - 1);
    EXPECT_EQ(match.player->Ground().Kind().name, "Mud");
    zone.tag = "Grass";
    EXPECT_NEAR(roll(), onGrass, 0.1f) << "nothing of it stays with the ball";
}

/// Missions count balls that came off a wall on their way.
TEST(Ball, TellsWallsFromBridges) {
    MatchWorld match("forest_old_bridge");
    const Vector3 tee = match.Ball();
    for (const auto& [from, way, hitsWall] : {std::tuple(12.0f, Vector3::forward, false), {0.0f, Vector3::right, true}}) {
        SCOPED_TRACE(from);
        match.player->MoveToSpawnPoint();
        match.PlaceBall(tee + Vector3::forward * from);
        match.RunFor(0.1);
        match.player->OnShoot(0.35f, way);
        EXPECT_TRUE(match.UntilRest());
        EXPECT_EQ(match.player->BankShot, hitsWall);
    }
}

struct Outfit final : Component, IOutfit {
    std::optional<HoleEffect> worn;
    std::optional<HoleEffect> EquippedHoleEffect() const override { return worn; }
};

TEST(Ball, CelebratesWithWhatItWears) {
    MatchWorld match(practice);
    const SceneObject& effects = SceneObject::Create("Effects").Add<EffectsManager>().Object();
    Outfit& outfit = match.player->Object().Add<Outfit>();
    for (const auto& [worn, seen] : {std::pair("holeConfetti", "holeConfetti"), {"holeOfNobody", "Fx_HoleIn"}}) {
        SCOPED_TRACE(worn);
        outfit.worn = {worn, 1};
        match.player->Looks().PlayHoleEffect(*match.hole->GetHoleGfxTrans());
        const SceneObject& effect = *effects.Children().back();
        EXPECT_TRUE(effect.name.starts_with(seen)) << effect.name;
        EXPECT_TRUE(effect.IsActive());
        EXPECT_EQ(effect.Position(), match.hole->GetHoleGfxTrans()->Position());
        match.RunFor(5);
        EXPECT_FALSE(effect.IsActive());
    }
}

}  // namespace
