#include "customization/Wardrobe.h"
#include "customization/looks/TextureBlitter.h"
#include "engine/picture/MeshRenderer.h"

namespace {

constexpr const char* looks = R"(<assets>
  <CharacterCustomizationModelSO name="test_stars" GOName="BallMesh"><AppearancesList><mesh Material="ball"/></AppearancesList>
    <BlitRulesList><rule BlitTexture="skins/star.png" RenderTextureMinSquare="128" BlitMaterial="painting" Tint="#FF0000"><BlitInstances><at GoName="BallMesh"/></BlitInstances></rule>
    <rule BlitTexture="white" BlitPriority="1" CustomRects="true" DestRect="0.5 0 0.5 0.5"><BlitInstances><at GoName="BallMesh"/></BlitInstances></rule>
    <rule BlitPriority="2" WriteText="true"><BlitInstances><at GoName="BallMesh"/></BlitInstances></rule></BlitRulesList></CharacterCustomizationModelSO>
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
    assembly.EquipModel(stage, *model);
    EXPECT_TRUE(assembly.Painter.IsPending());
    assembly.Painter.PaintAll(stage);
    const auto canvas =
        std::dynamic_pointer_cast<RenderTexture>(stage.FindDeep("BallMesh")->Get<Renderer>()->SharedMaterial()->GetTexture("_MainTex"));
    ASSERT_NE(canvas, nullptr);
    EXPECT_EQ(canvas->Width(), 64) << "the group's greatest size";
    for (int i = 0; i < 4; i++) world.RunFrame();
    const Image image = canvas->Read();
    EXPECT_EQ(image.At(60, 3), (Color32{255, 255, 255, 255})) << "upper right quarter";
    int letters = 0;
    for (int x = 0; x < 64; x++) letters += image.At(x, 35) == Color32{255, 255, 255, 255};
    EXPECT_GT(letters, 3) << "below the white quarter";
    EXPECT_EQ(image.At(30, 48), (Color32{255, 0, 0, 255})) << "the star";
    assembly.UnequipModel(stage, *model);
    assembly.Painter.PaintAll(stage);
    EXPECT_EQ(canvas->Read().At(60, 3).a, 0);
    Picture::DrawNothing();
}

// Letters with two lines around them, on a picture; what is forgotten meanwhile isn't written.
TEST(Painting, WritesWithTwoOutlines) {
    Wardrobe world;
    if (!Picture::DrawOffscreen(Screen::Width(), Screen::Height())) GTEST_SKIP() << "no renderer";
    Layout::Create("textToTexture");
    TextToTexture& writer = *TextToTexture::Instance();
    const std::shared_ptr<RenderTexture> canvas = RenderTexture::Create(128, 128);
    const TextRenderDefinition look{.color = Color::white,
                                    .showOutline = true,
                                    .showOuterOutline = true,
                                    .outlineSize = 3,
                                    .outerOutlineSize = 8,
                                    .outlineColor = {1, 0, 0, 1},
                                    .outerOutlineColor = {0, 0, 1, 1}};
    EXPECT_EQ(writer.RenderText({canvas, "I LOVE PLAYING GOLF ALL DAY", {.CameraSize = 1}, look, Texture::Load("black"), {}}),
              "I LOVE PLAYING GOL");
    writer.Forget(*canvas);
    writer.RenderText({canvas, "O", {.CameraSize = 0.4f}, look, Texture::Load("black"), {}});
    for (int i = 0; i < 4; i++) world.RunFrame();
    const Image image = canvas->Read();
    // From the edge to the middle: the picture, the outer line, the inner one, the letter and the hole in it
    std::string seen;
    for (int x = 0; x < 64; x++) {
        const Color32 at = image.At(x, 64);
        const char color = at.r > 240 && at.g > 240 ? 'w' : at.r > 240 ? 'r' : at.b > 240 ? 'b' : at.r + at.g + at.b == 0 ? '-' : 0;
        if (color && (seen.empty() || seen.back() != color)) seen += color;
    }
    EXPECT_EQ(seen.substr(0, 4), "-brw");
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
        const auto icon = Assets::LoadText(text, "test").front().As<CharacterCustomizationModelSO>()->Icon()->texture;
        for (int i = 0; i < 4; i++) world.RunFrame();
        const Image image = std::dynamic_pointer_cast<RenderTexture>(icon)->Read();
        return image.At(image.width / 2, image.height / 2);
    };
    EXPECT_EQ(iconWithMask("white"), (Color32{0, 255, 0, 255})) << "blue parts of the mask take the third tint";
    EXPECT_EQ(iconWithMask("black"), (Color32{255, 255, 255, 255}));
    Picture::DrawNothing();
}

}  // namespace
