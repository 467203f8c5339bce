#include "TestWorld.h"
#include "engine/picture/FlatBatch.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Picture.h"
#include "engine/picture/PictureRenderer.h"
#include "engine/picture/RenderTexture.h"
#include "engine/picture/TestCourse.h"
#include "engine/storage/Files.h"

namespace {

constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};

class PictureTest : public testing::Test {
protected:
    PictureTest() {
        Files::SetGameFolder(ASSETS);
        EXPECT_TRUE(Picture::DrawOffscreen(200, 400));
    }
    ~PictureTest() override { Picture::DrawNothing(); }

    Camera& AddCamera(const Color& background, int depth = 0) {
        auto& camera = SceneObject::Create("Camera").Add<Camera>();
        camera.clear = CameraClear::Color;
        camera.background = background;
        camera.orthographic = true;
        camera.orthographicSize = 2;  // 100 pixels are one unit
        camera.depth = depth;
        return camera;
    }
    MeshRenderer& AddBox(const Vector3& position, const Color& color, const char* mesh = "quad") {
        SceneObject& object = SceneObject::Create("Box");
        object.SetPosition(position);
        auto& box = object.Add<MeshRenderer>();
        box.SetSharedMaterial(Material::Create("unlit"));
        box.SharedMaterial()->SetMainColor(color);
        box.SetMesh(Mesh::Load(mesh));
        return box;
    }

    /// Pixels count from the lower left corner, as cameras do.
    static void ExpectPixel(const Image& image, int x, int y, const Color& color, int most = 3) {
        Color32 seen = image.At(x, image.height - 1 - y), wanted = ToColor32(color);
        bool fits = std::abs(seen.r - wanted.r) <= most && std::abs(seen.g - wanted.g) <= most && std::abs(seen.b - wanted.b) <= most;
        EXPECT_TRUE(fits) << "at " << x << " " << y << " is " << Color(seen).ToHex() << ", not " << color.ToHex();
    }

    TestWorld world;
};

/// A white square around the origin, 1 by 1, with this colour.
std::vector<FlatVertex> Square(Color32 color, float side = 1) {
    float half = side / 2;
    return {{{-half, -half}, {0, 1}, color}, {{-half, half}, {0, 0}, color}, {{half, half}, {1, 0}, color}, {{half, -half}, {1, 1}, color}};
}
const std::vector<uint32_t> squareIndices{0, 1, 2, 0, 2, 3};

TEST_F(PictureTest, DrawsCamerasInTheirOrder) {
    AddCamera(blue);
    AddBox({0, 0, 5}, red);
    Camera& upper = AddCamera(green, 1);
    upper.viewport = {0, 0.75f, 0.5f, 0.25f};
    upper.SetSeenLayers({});
    Camera& over = AddCamera(green, 2);
    over.clear = CameraClear::Nothing;
    over.cullingMask = 1u << 5;
    AddBox({0, 0.3f, 50}, green).Object().layer = 5;
    world.RunFrame();

    Image image = Picture::Capture();
    ExpectPixel(image, 10, 10, blue);
    ExpectPixel(image, 100, 160, red);
    ExpectPixel(image, 100, 220, green);  // farther away, but of a later camera
    ExpectPixel(image, 50, 350, green);
    ExpectPixel(image, 150, 350, blue);
}

TEST_F(PictureTest, MirrorsWithoutTurningThingsInsideOut) {
    Camera& camera = AddCamera(blue);
    AddBox({0.5f, 0, 5}, red, "cube");
    AddBox({0.5f, 0, 8}, green, "cube").Object().SetLocalScale({-1.5f, 1.5f, 1});
    for (bool mirrored : {false, true}) {
        SCOPED_TRACE(mirrored);
        Matrix4 mirror;
        mirror(0, 0) = -1;
        if (mirrored) camera.SetProjection(mirror * camera.Projection());
        world.RunFrame();
        Image image = Picture::Capture();
        ExpectPixel(image, mirrored ? 50 : 150, 200, red);
        ExpectPixel(image, mirrored ? 50 : 150, 265, green);
        ExpectPixel(image, mirrored ? 180 : 20, 200, blue);
    }
}

TEST_F(PictureTest, LeavesOutWhatAFullScreenHides) {
    AddCamera(blue);
    AddBox({0, 0, 5}, red);
    FlatBatch menu;
    menu.SetGeometry(Square({0, 255, 0, 255}, 2000), squareIndices, {{0, 6, nullptr, nullptr, {}}});
    menu.ShowOnScreen(0);
    menu.SetCovers(true);
    const auto drawnObjects = [&] {
        world.RunFrame();
        return Picture::Current().LastCost().objects;
    };
    EXPECT_EQ(drawnObjects(), 2);
    for (int i = 0; i < 60; i++) drawnObjects();  // until all shaders are known
    EXPECT_EQ(drawnObjects(), 1);
    AddCamera(blue, 1);
    EXPECT_EQ(drawnObjects(), 2) << "a new one has something to make ready";
    EXPECT_EQ(drawnObjects(), 1);
    menu.SetVisible(false);
    EXPECT_EQ(drawnObjects(), 1);
    ExpectPixel(Picture::Capture(), 100, 200, red);
}

TEST_F(PictureTest, ShowsBatchesAsTheyChange) {
    AddCamera(blue);
    FlatBatch below, above, screen;
    std::shared_ptr<Texture> texture = Texture::Create(2, 2, {TextureFilter::Point});
    texture->Update(0, 0, Image(2, 2, {255, 255, 255, 255}));
    above.SetGeometry(Square({255, 0, 0, 255}), squareIndices, {{0, 6, texture, nullptr, Rect{-0.5f, -0.5f, 1, 0.5f}}});
    above.ShowInWorld(Matrix4::Place({0, 0, 9}, {}), 0, 2);
    below.SetGeometry(Square({0, 255, 0, 255}), squareIndices, {{0, 6, nullptr, nullptr, {}}});
    below.ShowInWorld(Matrix4::Place({0, 0, 3}, {}), 0, 1);
    screen.SetGeometry(Square({255, 255, 255, 128}, 20), squareIndices, {{0, 6, nullptr, nullptr, {}}});
    screen.ShowOnScreen(0);
    world.RunFrame();
    Image image = Picture::Capture();
    ExpectPixel(image, 100, 170, red);    // farther, but of a higher order
    ExpectPixel(image, 100, 230, green);  // cut off
    ExpectPixel(image, 5, 5, {0.5f, 0.5f, 1, 1});
    ExpectPixel(image, 15, 5, blue);

    texture->Update(1, 0, Image(1, 2, {0, 0, 0, 0}));
    above.SetSections({{0, 6, texture, nullptr, {}}});
    below.SetVertices(0, std::vector<FlatVertex>{{{-0.9f, -0.5f}, {0, 0}, {0, 255, 0, 255}}});
    screen.SetVisible(false);
    world.RunFrame();
    image = Picture::Capture();
    ExpectPixel(image, 70, 170, red);
    ExpectPixel(image, 70, 230, red);     // no longer cut off
    ExpectPixel(image, 130, 170, green);  // through the right half, which is clear now
    ExpectPixel(image, 30, 152, green);   // the corner that moved
    ExpectPixel(image, 5, 5, blue);
}

TEST_F(PictureTest, DrawsIntoTexturesTheRightWayUp) {
    Camera& inner = AddCamera(green);
    inner.cullingMask = 1u << 5;
    inner.target = RenderTexture::Create(100, 200);
    AddBox({-0.5f, 1.5f, 5}, red).Object().layer = 5;  // covers the upper left corner
    Camera& outer = AddCamera(blue, 1);
    outer.cullingMask = 1;
    auto& screen = SceneObject::Create("Screen").Add<PictureRenderer>();
    screen.Object().SetPosition({0, 0, 5});
    screen.texture = inner.target;
    screen.size = {1, 2};
    world.RunFrame();

    Image texture = inner.target->Read();
    ExpectPixel(texture, 25, 175, red);
    ExpectPixel(texture, 25, 25, green);
    Image image = Picture::Capture();
    ExpectPixel(image, 75, 275, red);
    ExpectPixel(image, 75, 125, green);
    ExpectPixel(image, 125, 275, green);

    // Blits: rectangles from the upper left, over what is there
    std::shared_ptr<RenderTexture> painted = RenderTexture::Create(40, 40);
    painted->Blit(inner.target);
    painted->Blit(Texture::White(), Rect{20, 0, 20, 10});
    std::shared_ptr<Material> grey = Material::Create("grey");
    painted->Blit(inner.target, Rect{0, 30, 10, 10}, Rect{10, 10, 20, 20}, grey);
    texture = painted->Read();
    ExpectPixel(texture, 5, 35, red);
    ExpectPixel(texture, 30, 35, Color::white);
    ExpectPixel(texture, 30, 25, green);
    ExpectPixel(texture, 5, 5, {0.299f, 0.299f, 0.299f, 1});
    painted->Clear();
    EXPECT_EQ(painted->Read().At(20, 20), (Color32{0, 0, 0, 0}));
}

TEST_F(PictureTest, BendsMeshes) {
    AddCamera(blue);
    MeshRenderer& ring = AddBox({0, 0, 5}, red, "ring");
    ring.Object().SetEulerAngles({-90, 0, 0});
    SceneObject &in = SceneObject::Create("in", &ring.Object()), &out = SceneObject::Create("out", &ring.Object());
    in.SetLocalScale({0.5f, 1, 0.5f});
    out.SetLocalScale({0.8f, 1, 0.8f});
    ring.SetJoints({&in, &out});

    auto stretching = std::make_shared<Mesh>(static_cast<const MeshFile&>(*Mesh::Load("quad")));
    MeshFile pose = *stretching;
    for (MeshFile::Vertex& vertex : pose.vertices) vertex.position.x += 1;
    ASSERT_TRUE(stretching->AddMorph("aside", pose));
    MeshRenderer& quad = AddBox({-0.75f, 1.5f, 5}, green);
    quad.SetMesh(stretching);
    quad.SetMorphWeight(0, 50);
    world.RunFrame();

    Image image = Picture::Capture();
    ExpectPixel(image, 100, 200, blue);
    ExpectPixel(image, 100, 265, red);
    ExpectPixel(image, 100, 290, blue);
    ExpectPixel(image, 110, 350, green);  // half of the way
    ExpectPixel(image, 10, 350, blue);
}

TEST_F(PictureTest, ReplacesLooksForOneCamera) {
    Camera& camera = AddCamera(Color::white);
    AddBox({0, 0, 5}, red);
    camera.replacement = Material::Create("unlit");
    camera.replacement->SetMainColor(Color::black);
    ExpectPixel(Picture::Capture(), 100, 200, Color::black);
    camera.replacement = nullptr;
    ExpectPixel(Picture::Capture(), 100, 200, red);
}

TEST_F(PictureTest, ShowsTheSameToTheNextCamera) {
    Camera& first = AddCamera(Color::white);
    AddBox({0, 0, 5}, red);
    ExpectPixel(Picture::Capture(), 100, 200, red);
    first.SetEnabled(false);
    AddCamera(Color::white);
    ExpectPixel(Picture::Capture(), 100, 200, red);
}

/// No golden picture: what must be seen at places of the course, whatever the renderer makes of the details.
TEST_F(PictureTest, ShowsACourse) {
    Picture::SetSize(360, 640);
    TestCourse course;
    world.RunFor(0.1);
    Image image = Picture::Capture();
    auto around = [&](const Vector3& place) {
        Vector3 pixel = course.camera->WorldToScreen(place);
        Color sum{0, 0, 0, 0};
        for (int y = -2; y <= 2; y++)
            for (int x = -2; x <= 2; x++) {
                Color seen = image.At(static_cast<int>(pixel.x) + x, image.height - 1 - static_cast<int>(pixel.y) - y);
                sum = {sum.r + seen.r / 25, sum.g + seen.g / 25, sum.b + seen.b / 25, 1};
            }
        return sum;
    };
    auto ground = [](float x, float z) { return Vector3(x, TestCourse::HeightAt(x, z), z); };

    Color grass = around(ground(0.2f, 3.4f)), sand = around(ground(2.9f, 8)), water = around({-3, -0.22f, 8.5f}), sky = around({0, 8, 40});
    EXPECT_TRUE(grass.g > grass.r + 0.1f && grass.g > grass.b + 0.3f) << grass.ToHex();
    EXPECT_TRUE(sand.r > 0.7f && sand.r > sand.b + 0.15f) << sand.ToHex();
    EXPECT_TRUE(water.b > water.r + 0.2f) << water.ToHex();
    EXPECT_TRUE(sky.b > 0.85f && sky.b > sky.r + 0.1f) << sky.ToHex();

    Color yellow = around(course.balls[1]->Position());
    EXPECT_TRUE(yellow.r > 0.7f && yellow.b < 0.5f) << yellow.ToHex();
    const Vector3& ball = course.balls[0]->Position();
    Color beside = around(ground(ball.x + 0.6f, ball.z)), shadow = around(ground(ball.x + 0.22f, ball.z - 0.05f));
    EXPECT_LT(shadow.g, beside.g - 0.08f) << "a soft shadow below the ball";

    course.camera->shadows = false;
    Image bare = Picture::Capture();
    int darkened = 0;
    for (size_t i = 0; i < image.pixels.size(); i++) darkened += image.pixels[i].g + 12 < bare.pixels[i].g;
    EXPECT_GT(darkened, 1500) << "trees and the flag cast real shadows";
    course.camera->shadows = true;
    if (const char* folder = std::getenv("PICTURES")) {
        Picture::SetSize(720, 1280);
        Picture::SetDetail(PictureDetail::Smooth);
        world.RunFrame();
        EXPECT_TRUE(Picture::Capture(std::string(folder) + "/course.png"));
    }
}

TEST(Image, ReadsWhatItWrote) {
    Image image(40, 30, {200, 60, 20, 255});
    for (bool isPhoto : {false, true}) {
        SCOPED_TRACE(isPhoto ? "JPEG" : "PNG");
        std::string bytes = isPhoto ? image.ToJpeg() : image.ToPng();
        std::optional<Image> read = Image::FromBytes(bytes);
        ASSERT_TRUE(read);
        EXPECT_EQ(read->width, 40);
        EXPECT_EQ(read->height, 30);
        EXPECT_NEAR(read->At(20, 15).r, 200, 3);
        EXPECT_NEAR(read->At(20, 15).b, 20, 3);
        EXPECT_EQ(read->At(20, 15).a, 255);
        EXPECT_FALSE(Image::FromBytes(bytes.substr(0, 20)));
    }
    EXPECT_FALSE(Image::FromBytes(""));
}

}  // namespace
