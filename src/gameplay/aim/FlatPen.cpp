#include "gameplay/aim/FlatPen.h"

#include <algorithm>

#include "engine/picture/Camera.h"
#include "engine/picture/FlatRenderer.h"

FlatPen::Paper FlatPen::BeforeCamera(const Camera& eye, float softness) {
    const Vector3 corner = eye.ScreenToWorld({0, 0, 1});
    return {corner, eye.ScreenToWorld({1, 0, 1}) - corner, eye.ScreenToWorld({0, 1, 1}) - corner, softness};
}

uint32_t FlatPen::Add(Vector2 place, const Color& color) {
    vertices.push_back({paper.origin + paper.right * place.x + paper.up * place.y, {0.5f, 0.5f}, ToColor32(color)});
    return static_cast<uint32_t>(vertices.size()) - 1;
}

void FlatPen::Join(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
    indices.insert(indices.end(), {a, b, c, c, b, d});
}

void FlatPen::Stroke(std::span<const Point> path) {
    if (path.size() < 2) return;
    const size_t last = path.size() - 1;
    auto direction = [&](size_t i) { return (path[std::min(i + 1, last)].place - path[std::min(i, last - 1)].place).Normalized(); };
    // A ring has no ends: its last corner is its first one.
    const bool isRing = last > 2 && (path[last].place - path[0].place).Length() < 0.001f * (path[1].place - path[0].place).Length();
    uint32_t row = 0;
    // One row of four points across the band: both soft rims, and the colour between them. Its ends fade as its sides do.
    auto addRow = [&](const Point& point, Vector2 place, Vector2 across, float opacity, bool isFirst) {
        const Color full = point.color.WithAlpha(point.color.a * opacity), rim = point.color.WithAlpha(0);
        const Vector2 inner = across * point.halfWidth, outer = across * (point.halfWidth + paper.softness);
        const uint32_t next = Add(place - outer, rim);
        Add(place - inner, full);
        Add(place + inner, full);
        Add(place + outer, rim);
        for (uint32_t i = 0; i < 3 && !isFirst; ++i) Join(row + i, row + i + 1, next + i, next + i + 1);
        row = next;
    };
    for (size_t i = 0; i <= last; ++i) {
        const Vector2 before = direction(i > 0 ? i - 1 : isRing ? last - 1 : 0), after = direction(isRing ? i % last : i);
        const Vector2 along = (before + after).Normalized();
        const float widening = 1 / std::max(0.5f, Vector2::Dot(along, after));  // keeps the width round a corner
        const Vector2 across = Vector2(-along.y, along.x) * widening;
        if (i == 0 && !isRing) addRow(path[i], path[i].place - after * paper.softness, across, 0, true);
        addRow(path[i], path[i].place, across, 1, isRing && i == 0);
        if (i == last && !isRing) addRow(path[i], path[i].place + after * paper.softness, across, 0, false);
    }
}

void FlatPen::Disc(Vector2 center, float radius, const Color& color) {
    constexpr int corners = 28;
    const uint32_t middle = Add(center, color);
    for (int i = 0; i <= corners; ++i) {
        const float angle = 2 * Scalar::pi * static_cast<float>(i) / corners;
        const Vector2 out{std::sin(angle), std::cos(angle)};
        const uint32_t inner = Add(center + out * radius, color);
        const uint32_t outer = Add(center + out * (radius + paper.softness), color.WithAlpha(0));
        if (i == 0) continue;
        indices.insert(indices.end(), {middle, inner - 2, inner});
        Join(inner - 2, outer - 2, inner, outer);
    }
}

void FlatPen::Arc(Vector2 center, float radius, float halfWidth, const Color& color, float from, float to) {
    const int steps = std::max(2, static_cast<int>((to - from) / 8));
    std::vector<Point> path;
    for (int i = 0; i <= steps; ++i) {
        const float angle = (from + (to - from) * static_cast<float>(i) / static_cast<float>(steps)) * Scalar::degreesToRadians;
        path.push_back({center + Vector2(std::sin(angle), std::cos(angle)) * radius, halfWidth, color});
    }
    Stroke(path);
}
