#include "TestWorld.h"
#include "engine/data/Log.h"
#include "engine/objects/SceneObject.h"
#include "engine/picture/Material.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Texture.h"
#include "engine/storage/Files.h"

namespace {

class MaterialTest : public testing::Test {
protected:
    MaterialTest() { Files::SetGameFolder(ASSETS); }
    TestWorld world;
};

TEST_F(MaterialTest, TellsWhatItHas) {
    std::shared_ptr<Material> ball = Material::Find("BALL")->Copy();
    EXPECT_TRUE(ball->HasProperty("_SpecularColor"));
    EXPECT_FALSE(ball->HasProperty("_ShiftTime"));
    ball->SetFloat("_ShiftTime", 3);
    EXPECT_EQ(ball->GetFloat("_ShiftTime"), 0);
    ball->SetTextureOffset("_MainTex", {0.5f, 0});
    ball->SetMainColor({1, 0, 0, 1});
    EXPECT_EQ(ball->GetTextureOffset("_MainTex"), Vector2(0.5f, 0));
    EXPECT_EQ(Material::Find("ball")->GetTextureOffset("_MainTex"), Vector2(0, 0)) << "a copy has its own values";
    EXPECT_EQ(ball->GetColor("_Color"), (Color{1, 0, 0, 1}));
    EXPECT_TRUE(Material::Create("scrollingBall")->HasProperty("_ShiftTime"));

    LogCapture log;
    EXPECT_EQ(Material::Find("marble"), nullptr);
    EXPECT_TRUE(log.Contains("marble"));
}

TEST_F(MaterialTest, BelongsToOneRendererOrToMany) {
    auto& first = SceneObject::Create("First").Add<MeshRenderer>();
    auto& second = SceneObject::Create("Second").Add<MeshRenderer>();
    std::shared_ptr<Material> shared = Material::Create("lit");
    first.SetSharedMaterials({shared, shared});
    second.SetSharedMaterials({shared});

    first.OwnMaterial(1)->SetMainColor({1, 0, 0, 1});
    EXPECT_EQ(first.OwnMaterial(1), first.SharedMaterial(1)) << "one copy, made once";
    EXPECT_EQ(first.SharedMaterial(0), shared);
    EXPECT_EQ(shared->MainColor(), Color::white);
    EXPECT_EQ(first.OwnMaterial(7), nullptr);

    auto& clone = SceneObject::Clone(first);
    clone.OwnMaterial(1)->SetMainColor({0, 0, 1, 1});
    EXPECT_EQ(first.OwnMaterial(1)->MainColor(), (Color{1, 0, 0, 1})) << "a clone doesn't paint its template";

    second.SetSharedMaterial(first.OwnMaterial(1));
    first.OwnMaterial(1)->SetMainColor({0, 1, 0, 1});
    EXPECT_EQ(second.SharedMaterial()->MainColor(), (Color{0, 1, 0, 1})) << "handed on on purpose";
}

}  // namespace
