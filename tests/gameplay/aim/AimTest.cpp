// What the finger's drag shows and does. Without a camera the ball is seen in the corner of the screen.

#include <gmock/gmock.h>

#include "engine/picture/LineRenderer.h"
#include "engine/storage/Settings.h"
#include "gameplay/AimedMatch.h"
#include "gameplay/aim/BallPowerMeter.h"
#include "gameplay/aim/FlatPen.h"
#include "gameplay/aim/ShotTrajectoryPreview.h"

TEST(Aim, ADragThatRunsWhenTheTimeIsOverShootsNothing) {
    AimedMatch match("forest_shootout");
    for (bool isOver : {true, false}) {
        SCOPED_TRACE(isOver);
        match.player->SetShotsCount(0);
        match.Finger().OnInputDown({0, 0});
        ASSERT_TRUE(match.Finger().IsDragging);
        match.Finger().OnInputPressed({0, 900});
        if (isOver) match.player->CompleteShootout(true);
        match.Finger().OnInputUp({0, 900});
        EXPECT_EQ(match.Finger().IsShooting, !isOver);
        InputsManager::Instance()->SetInputEnabled(true);
    }
}

TEST(ShotTrajectoryPreview, EndsAtTheFirstWallAndWidensBeyondControl) {
    AimedMatch match("forest_practice");
    SceneObject& preview = *match.aim->FindDeep("Preview");
    preview.SetActive(true);
    const LineRenderer& line = *preview.Get<LineRenderer>();
    const auto draw = [&](float power, const Vector3& direction) {
        match.Finger().IsDragging = true;
        match.Finger().CurrentShootPower = power;
        match.Finger().CurrentDirection = direction;
        match.RunFrame();
        return Vector3::Distance(line.points.front(), line.points.back());
    };
    const Curve& reach = match.player->PlayerClubStatHandler().GuideLineConfig.Curve;
    EXPECT_NEAR(draw(0.5f, Vector3::forward), reach.At(0.5f), 0.01f);
    EXPECT_EQ(line.EndColor(), Color::white);
    EXPECT_FLOAT_EQ(line.width.At(1), 0.1f);
    const float toTheKerb = draw(1, Vector3::right);
    EXPECT_LT(toTheKerb, reach.At(1) / 2);
    EXPECT_GT(toTheKerb, 0.5f);
    EXPECT_NE(line.EndColor(), Color::white);
    EXPECT_FLOAT_EQ(line.width.At(1), 0.3f);
    match.Finger().IsDragging = false;
    match.RunFrame();
    EXPECT_TRUE(line.points.empty());
}

TEST(BallPowerMeter, ShowsThisShotAndTheLastOne) {
    AimedMatch match("forest_practice");
    Settings::Player().SetInt("PowerMeter", 1);
    SceneObject& canvas = SceneObject::Create("Canvas");
    canvas.SetActive(false);
    UIBallPowerMeter& ui = canvas.Add<UIBallPowerMeter>();
    ui.tfCurrentValue = &SceneObject::Create("Now", &canvas).Add<Text>();
    ui.tfLastValue = &SceneObject::Create("Last", &canvas).Add<Text>();
    canvas.Add<BallPowerMeter>().ui = &ui;
    canvas.SetActive(true);
    const auto shown = [&](float power) {
        match.Finger().IsDragging = true;
        match.Finger().CurrentShootPower = power;
        match.RunFrame();
        return ui.tfCurrentValue->GetText() + ui.tfLastValue->GetText();
    };
    EXPECT_EQ(shown(0.05f), "") << "too soft to be a shot";
    EXPECT_EQ(shown(0.06f), "%");
    EXPECT_LT(std::atoi(shown(1).c_str()), 80) << "a first club";
    match.player->PlayerClubStatHandler().SetClubConfig(ClubStatType::Power, 4);
    EXPECT_EQ(shown(1), "100%");
    match.player->Shot.Raise();
    EXPECT_EQ(ui.tfCurrentValue->GetText(), "");
    EXPECT_EQ(shown(0.06f), "%(100%)");
    match.stage->CurrentHoleAssigned.Raise(true);
    EXPECT_EQ(shown(0.06f), "%");
}

TEST(FlatPen, ARingHasNoGapWhereItCloses) {
    std::vector<FlatVertex> vertices;
    std::vector<uint32_t> indices;
    FlatPen(vertices, indices, {{}, Vector3::right, Vector3::up, 0.02f}).Arc({}, 3, 1, Color::white);
    constexpr size_t row = 4;  // points across the band
    for (size_t i = 0; i < row; i++)
        EXPECT_LT(Vector3::Distance(vertices[i].position, vertices[vertices.size() - row + i].position), 0.001f) << i;
}
