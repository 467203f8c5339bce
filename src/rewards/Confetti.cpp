#include "rewards/Confetti.h"

#include <cmath>

#include "engine/math/Random.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"

REGISTER(Confetti, Graphic) {
    FIELDS(count, width, speed, directions, lifetime, size, during, delay, colors);
}

namespace {

/// Where a piece is follows from its age alone, so nothing has to be remembered between frames.
struct Flight {
    Vector2 start, velocity;

    Vector2 At(float age) const {
        constexpr float drag = 2.4f;      // part of the speed lost in a second
        constexpr float fallSpeed = 240;  // units a second, once only the air carries it
        const float way = (1 - std::exp(-drag * age)) / drag;
        return start + velocity * way + Vector2{0, -fallSpeed * (age - way)};
    }
};

const std::vector<Color>& PartyColours() {
    static const std::vector<Color> colours = {
        {0.96f, 0.33f, 0.25f}, {1, 0.77f, 0.17f}, {0.18f, 0.66f, 0.95f}, {0.38f, 0.8f, 0.23f}, {0.65f, 0.38f, 0.92f},
        {1, 0.56f, 0.71f},     {1, 1, 1}};
    return colours;
}

}  // namespace

void Confetti::OnEnable() {
    age = -delay;
    seed = Random::Shared().Next();
    MarkForRebuild();
}

void Confetti::OnFrame() {
    const float end = during + lifetime.y;
    if (age > end) return;
    age += FrameTime::Delta();
    MarkForRebuild();
}

void Confetti::BuildMesh(CanvasMesh& mesh, float) {
    mesh.Use(nullptr);
    Random random(seed);
    for (int piece = 0; piece < count; ++piece) AddPiece(mesh, random, age - random.Fraction(0, during));
}

void Confetti::AddPiece(CanvasMesh& mesh, Random& random, float pieceAge) const {
    const float life = random.Fraction(lifetime.x, lifetime.y);
    const float up = random.Fraction(directions.x, directions.y) * Scalar::degreesToRadians;
    const Flight flight{{random.Fraction(-width, width) / 2, 0}, Vector2{std::sin(up), std::cos(up)} * random.Fraction(speed.x, speed.y)};
    const float length = random.Fraction(size.x, size.y), spin = random.Fraction(-6, 6), turn = random.Fraction(4, 10);
    const float phase = random.Fraction(0, 2 * Scalar::pi);
    const std::vector<Color>& all = colors.empty() ? PartyColours() : colors;
    const Color colour = all[static_cast<size_t>(random.Whole(0, static_cast<int>(all.size())))];
    if (pieceAge <= 0 || pieceAge >= life) return;

    // It sways, tumbles, and shows its darker back in between
    const float face = std::cos(turn * pieceAge + phase);
    const Vector2 place = flight.At(pieceAge) + Vector2{std::sin(turn * 0.6f * pieceAge + phase) * 14, 0};
    const float round = spin * pieceAge + phase;
    const Vector2 along = Vector2{std::cos(round), std::sin(round)} * (length / 2);
    const Vector2 across = Vector2{-std::sin(round), std::cos(round)} * (length * 0.32f * face);
    const float fading = std::min(1.0f, (life - pieceAge) * 3);
    const Color lit = Color::Lerp(colour, Color::black, face < 0 ? 0.22f : 0).WithAlpha(fading * Tint().a / 255.0f);
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    const Color32 bytes = ToColor32(lit);
    for (const Vector2& corner : {-along - across, -along + across, along + across, along - across})
        mesh.vertices.push_back({place + corner, {0.5f, 0.5f}, bytes});
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first, first + 2, first + 3);
}
