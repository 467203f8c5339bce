#include "engine/picture/TestCourse.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Random.h"
#include "engine/picture/Lighting.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/picture/Projector.h"
#include "engine/picture/Shapes.h"

namespace {

constexpr float pondX = -4.6f, pondZ = 7.5f, bunkerX = 3.6f, bunkerZ = 8.2f, cupX = 0.4f, cupZ = 14.5f;

float Away(float x, float z, float centerX, float centerZ, float wide, float deep) {
    return Vector2((x - centerX) / wide, (z - centerZ) / deep).Length();
}
float Step(float from, float to, float value) {
    float t = Scalar::InverseLerp(from, to, value);
    return t * t * (3 - 2 * t);
}
float Wobble(float x, float z) {
    return 0.08f * std::sin(x * 1.7f + z * 0.6f) + 0.06f * std::sin(z * 2.1f - x * 0.8f);
}
float PondAt(float x, float z) {
    return Away(x, z, pondX, pondZ, 3.3f, 4.4f) + Wobble(x, z);
}
float BunkerAt(float x, float z) {
    return Away(x, z, bunkerX, bunkerZ, 1.9f, 2.6f) + Wobble(x, z);
}
/// 0 in the middle of the fairway, 1 at its edge.
float FairwayAt(float x, float z) {
    return std::fabs(x - 0.9f * std::sin(z * 0.22f)) / (2.7f + 0.5f * std::sin(z * 0.5f));
}

Color GroundColor(float x, float z) {
    const Color light{0.56f, 0.86f, 0.36f, 1}, dark{0.47f, 0.79f, 0.31f, 1}, rough{0.33f, 0.64f, 0.28f, 1},
        deepRough{0.26f, 0.55f, 0.27f, 1};
    const Color green{0.66f, 0.93f, 0.45f, 1}, sand{1.0f, 0.89f, 0.62f, 1}, bank{0.80f, 0.74f, 0.50f, 1};
    bool stripe = std::fmod(std::floor(z / 1.5f) + 1000, 2.0f) == 0;
    Color color = Color::Lerp(rough, deepRough, Step(1.2f, 2.6f, FairwayAt(x, z)));
    color = Color::Lerp(stripe ? light : dark, color, Step(0.96f, 1.02f, FairwayAt(x, z)));
    float fromCup = Away(x, z, cupX, cupZ, 2.6f, 2.3f);
    color = Color::Lerp(green, color, Step(0.97f, 1.02f, fromCup));
    color = Color::Lerp(sand, color, Step(0.96f, 1.03f, BunkerAt(x, z)));
    return Color::Lerp(bank, color, Step(0.98f, 1.10f, PondAt(x, z)));
}

void Merge(MeshFile& into, const MeshFile& shape, const Matrix4& place, Color32 color) {
    auto first = static_cast<uint32_t>(into.vertices.size());
    for (MeshFile::Vertex vertex : shape.vertices) {
        vertex.position = place.Point(vertex.position);
        vertex.normal = (place.Rotation() * vertex.normal).Normalized();
        vertex.color = color;
        into.vertices.push_back(vertex);
    }
    for (uint32_t index : shape.indices) into.indices.push_back(first + index);
}

std::shared_ptr<Mesh> Finished(MeshFile file, std::string material) {
    file.Measure();
    file.parts = {{"", std::move(material), 0, static_cast<uint32_t>(file.indices.size())}};
    return std::make_shared<Mesh>(std::move(file));
}

SceneObject& Show(std::string name, std::shared_ptr<const Mesh> mesh, const Vector3& position = {}) {
    SceneObject& object = SceneObject::Create(std::move(name));
    object.SetPosition(position);
    object.Add<MeshRenderer>().SetMesh(std::move(mesh));
    return object;
}

Color32 Shade(Color32 color, float factor) {
    auto part = [factor](uint8_t value) { return static_cast<uint8_t>(std::clamp(value * factor, 0.0f, 255.0f)); };
    return {part(color.r), part(color.g), part(color.b), 255};
}

}  // namespace

float TestCourse::HeightAt(float x, float z) {
    float height =
        0.22f * std::sin(x * 0.35f + 1) * std::cos(z * 0.28f) + 0.9f * Step(1.6f, 4.5f, FairwayAt(x, z)) + 0.5f * Step(17, 26, z);
    float pond = PondAt(x, z), bunker = BunkerAt(x, z);
    height = Scalar::Lerp(-0.55f, height, Step(0.65f, 1.2f, pond));
    height += 0.12f * Step(0.9f, 1.05f, bunker) * (1 - Step(1.05f, 1.35f, bunker)) - 0.38f * (1 - Step(0.45f, 1.0f, bunker));
    return height;
}

TestCourse::TestCourse() {
    SceneObject& sun = SceneObject::Create("Sun");
    sun.SetEulerAngles({47, -38, 0});
    sun.Add<Light>();
    Lighting::Current().fog = true;

    SceneObject& eye = SceneObject::Create("Camera");
    eye.tag = "MainCamera";
    eye.SetPosition({0.2f, 3.4f, -4.6f});
    eye.SetEulerAngles({17, 1, 0});
    camera = &eye.Add<Camera>();
    camera->fieldOfView = 52;

    AddGround();
    AddPond();
    AddTrees();
    AddFlag();
    AddBalls();
}

void TestCourse::AddGround() {
    constexpr int across = 320, along = 360;
    constexpr float cell = 0.11f;
    MeshFile file;
    for (int row = 0; row <= along; row++)
        for (int column = 0; column <= across; column++) {
            float x = static_cast<float>(column - across / 2) * cell, z = static_cast<float>(row) * cell - 6;
            float slopeX = (HeightAt(x + 0.05f, z) - HeightAt(x - 0.05f, z)) * 10,
                  slopeZ = (HeightAt(x, z + 0.05f) - HeightAt(x, z - 0.05f)) * 10;
            Color color = GroundColor(x, z);
            file.vertices.push_back({{x, HeightAt(x, z), z}, Vector3(-slopeX, 1, -slopeZ).Normalized(), {x, z}, ToColor32(color)});
        }
    for (uint32_t row = 0; row < along; row++)
        for (uint32_t column = 0; column < across; column++) {
            uint32_t a = row * (across + 1) + column, b = a + across + 1;
            for (uint32_t index : {a, b, b + 1, a, b + 1, a + 1}) file.indices.push_back(index);
        }
    Show("Ground", Finished(std::move(file), "course"));
}

void TestCourse::AddPond() {
    constexpr int rings = 14, segments = 48;
    MeshFile file;
    for (int ring = 0; ring <= rings; ring++)
        for (int i = 0; i <= segments; i++) {
            float share = static_cast<float>(ring) / rings, turn = 2 * Scalar::pi * static_cast<float>(i) / segments;
            float x = pondX + std::sin(turn) * share * 4.2f, z = pondZ + std::cos(turn) * share * 5.4f;
            float depth = Scalar::Clamp01((-0.22f - HeightAt(x, z)) / 0.35f);
            file.vertices.push_back({{x, -0.22f, z}, Vector3::up, {x, z}, ToColor32({1, 1, 1, depth})});
        }
    for (uint32_t ring = 0; ring < rings; ring++)
        for (uint32_t i = 0; i < segments; i++) {
            uint32_t a = ring * (segments + 1) + i, b = a + segments + 1;
            for (uint32_t index : {a, b, b + 1, a, b + 1, a + 1}) file.indices.push_back(index);
        }
    Show("Pond", Finished(std::move(file), "water"));
}

void TestCourse::AddTrees() {
    std::unique_ptr<Mesh> ball = MakeShape("sphere"), trunk = MakeShape("cylinder"), cone = MakeShape("cone");
    const Color32 bark{140, 98, 66, 255}, leaves[] = {{104, 190, 84, 255}, {134, 206, 82, 255}, {82, 170, 92, 255}};
    Random random(7);
    MeshFile file;
    for (int i = 0; i < 90; i++) {
        float x = random.Fraction(-17, 17), z = random.Fraction(-1, 34), height = random.Fraction(1.3f, 2.3f);
        if (FairwayAt(x, z) < 1.75f || PondAt(x, z) < 1.3f || BunkerAt(x, z) < 1.5f) continue;
        Vector3 foot{x, HeightAt(x, z), z};
        Color32 green = leaves[random.Whole(0, 3)];
        Merge(file, *trunk, Matrix4::Place(foot + Vector3(0, height * 0.2f, 0), {}, {0.16f, height * 0.5f, 0.16f}), bark);
        if (random.Chance(0.45f)) {
            for (int layer = 0; layer < 3; layer++)
                Merge(file, *cone,
                      Matrix4::Place(foot + Vector3(0, height * (0.55f + 0.28f * static_cast<float>(layer)), 0),
                                     Quaternion::Euler(0, random.Fraction(0, 90), 0),
                                     Vector3(1, 0.75f, 1) * (height * (0.75f - 0.17f * static_cast<float>(layer)))),
                      Shade(leaves[2], 0.86f + 0.12f * static_cast<float>(layer)));
            continue;
        }
        for (auto [offset, size, shade] : {std::tuple(Vector3(0, 0.72f, 0), 0.78f, 0.94f),
                                           {Vector3(0.24f, 0.88f, 0.1f), 0.56f, 1.04f},
                                           {Vector3(-0.2f, 1.0f, -0.08f), 0.5f, 1.12f}})
            Merge(file, *ball, Matrix4::Place(foot + offset * height, {}, Vector3::one * (size * height)), Shade(green, shade));
    }
    Show("Trees", Finished(std::move(file), "course"));
}

void TestCourse::AddFlag() {
    MeshFile file;
    Vector3 foot{cupX, HeightAt(cupX, cupZ), cupZ};
    Merge(file, *MakeShape("cylinder"), Matrix4::Place(foot + Vector3(0, 1.1f, 0), {}, {0.06f, 2.2f, 0.06f}), {252, 252, 246, 255});
    Merge(file, *MakeShape("disc"), Matrix4::Place(foot + Vector3(0, 0.012f, 0), {}, {0.42f, 1, 0.42f}), {52, 66, 48, 255});
    constexpr int steps = 12;
    for (float side : {-1.0f, 1.0f}) {
        auto first = static_cast<uint32_t>(file.vertices.size());
        for (int i = 0; i <= steps; i++) {
            float share = static_cast<float>(i) / steps, wave = 0.10f * std::sin(share * 7) * share, half = 0.33f * (1 - share * 0.85f);
            for (float edge : {-half, half})
                file.vertices.push_back({foot + Vector3(0.03f + share * 1.05f, 1.86f + edge, wave),
                                         Vector3(0.3f * std::cos(share * 7), 0.25f, side).Normalized(),
                                         {},
                                         {240, 72, 66, 255}});
        }
        for (uint32_t i = first; i < first + steps * 2; i += 2)
            for (uint32_t index : {i, i + 1, i + 3, i, i + 3, i + 2}) file.indices.push_back(index);
        if (side < 0) continue;
        for (size_t i = file.indices.size() - steps * 6; i < file.indices.size(); i += 3) std::swap(file.indices[i], file.indices[i + 1]);
    }
    Show("Flag", Finished(std::move(file), "course"));
}

void TestCourse::AddBalls() {
    const Color colors[] = {{1, 1, 1, 1},         {1, 0.82f, 0.25f, 1},     {0.98f, 0.42f, 0.40f, 1},
                            {0.38f, 0.70f, 1, 1}, {0.72f, 0.52f, 0.98f, 1}, {1, 0.62f, 0.28f, 1}};
    const Vector2 places[] = {{0.15f, -0.4f}, {-1.1f, 1.6f}, {1.3f, 2.4f}, {0.4f, 5.2f}, {3.4f, 7.6f}, {-0.9f, 13.2f}};
    std::shared_ptr<const Mesh> sphere = Mesh::Load("sphere");
    for (int i = 0; i < 6; i++) {
        constexpr float radius = 0.2f;
        SceneObject& ball = Show("Ball", sphere, {places[i].x, HeightAt(places[i].x, places[i].y) + radius, places[i].y});
        ball.SetLocalScale(Vector3::one * (radius * 2));
        auto& look = *ball.Get<MeshRenderer>();
        look.castShadows = look.receiveShadows = false;
        look.SetSharedMaterial(Material::Find("ball"));
        look.OwnMaterial()->SetColor("_Color", colors[i]);
        balls.push_back(&ball);

        SceneObject& shadow = SceneObject::Create("Shadow", &ball);
        shadow.SetLocalScale(Vector3::one);
        shadow.SetForward({0.12f, -1, 0.16f});
        auto& projector = shadow.Add<Projector>();
        projector.orthographicSize = radius * 1.55f;
        projector.farClip = 1.4f;
        projector.color = {0.05f, 0.16f, 0.12f, 0.95f};
    }
}
