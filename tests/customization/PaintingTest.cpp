#include "customization/Wardrobe.h"
#include "customization/looks/TextureBlitter.h"
#include "engine/picture/MeshRenderer.h"

namespace {

constexpr const char* looks = R"(<assets>
  <CharacterCustomizationModelSO name="test_stars" GOName="BallMesh"><AppearancesList><mesh Material="ball"/></AppearancesList>
    <BlitRulesList><rule BlitTexture="skins/star.png" RenderTextureMinSquare="128" BlitMaterial="painting" Tint="#FF0000"><BlitInstances><at GoName="BallMesh"/></BlitInstances></rule>
    <rule BlitTexture="white" BlitPriority="1" CustomRects="true" DestRect="0.5 0 0.5 0.5" WriteText="true"><BlitInstances><at GoName="BallMesh"/></BlitInstances></rule></BlitRulesList></CharacterCustomizationModelSO>
</assets>)";

// A picture all over the ball, another one on a quarter of it, and a writing on top.
TEST(Painting, PaintsWhatItemsBringOntoTheBall) {
    Wardrobe world;
    if (!Picture::DrawOffscreen(Screen::Width(), Screen::Height())) GTEST_SKIP() << "no renderer";
    auto& generator = SceneObject::Create("Generator").Add<RenderTextureGenerator>();
    generator.RTPerfGroups = {{"Default", {{.sizeModifier = RenderTextureGenerator::SizeModifier::FullSizeOrMax, .defaultMaxSize = 64}}}};
    Layout::Create("textToTexture");
    const Ref<CharacterCustomizationModelSO> model = Assets::LoadText(looks, "test").front().As<CharacterCustomizationModelSO>();

    SceneObject& stage = SceneObject::Create("Ball");
    SceneObject::Create("BallMesh", &stage).Add<MeshRenderer>().SetMesh(Mesh::Load("sphere"));
    ModelAssembly assembly;
    assembly.Painter.SetWritings({"golf"});
    assembly.Put(stage, *model);
    EXPECT_TRUE(assembly.Painter.IsPending());
    assembly.Painter.PaintAll(stage);
    const auto canvas =
        std::dynamic_pointer_cast<RenderTexture>(stage.FindDeep("BallMesh")->Get<Renderer>()->SharedMaterial()->GetTexture("_MainTex"));
    ASSERT_NE(canvas, nullptr);
    EXPECT_EQ(canvas->Width(), 64) << "the group's greatest size";
    for (int i = 0; i < 4; i++) world.RunFrame();
    const Image image = canvas->Read();
    EXPECT_EQ(image.At(60, 3), (Color32{255, 255, 255, 255})) << "upper right quarter";
    EXPECT_NE(image.At(32, 32), image.At(33, 60)) << "letters";
    EXPECT_EQ(image.At(30, 48), (Color32{255, 0, 0, 255})) << "the star";
    assembly.TakeOff(stage, *model);
    assembly.Painter.PaintAll(stage);
    EXPECT_EQ(canvas->Read().At(60, 3).a, 0);
    Picture::DrawNothing();
}

// An icon that is painted in three tints instead of drawn.
TEST(Painting, TintsIcons) {
    Wardrobe world;
    if (!Picture::DrawOffscreen(Screen::Width(), Screen::Height())) GTEST_SKIP() << "no renderer";
    const auto iconWithMask = [&](const std::string& mask) {
        const std::string text =
            R"(<assets><CharacterCustomizationModelSO name="icon" BlitIcon="true" EquipIconTexture="skins/star.png" )"
            R"(EquipIconBlitMaterial="painting" EquipIconBlitTint01="#FF0000" EquipIconBlitTint03="#00FF00" EquipIconMask=")" +
            mask + "\"/></assets>";
        const auto icon = Assets::LoadText(text, "test").front().As<CharacterCustomizationModelSO>()->PaintIcon();
        for (int i = 0; i < 4; i++) world.RunFrame();
        const Image image = icon->Read();
        return image.At(image.width / 2, image.height / 2);
    };
    EXPECT_EQ(iconWithMask("white"), (Color32{0, 255, 0, 255})) << "blue parts of the mask take the third tint";
    EXPECT_EQ(iconWithMask("black"), (Color32{255, 255, 255, 255}));
    Picture::DrawNothing();
}

}  // namespace
