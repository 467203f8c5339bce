#pragma once

#include <functional>
#include <vector>

#include "MeshBuilder.h"
#include "Palette.h"
#include "Terrain.h"

/// The ground as triangles. A grid is cut along every edge that is to be seen or felt, so that edges are smooth at any size.
class Ground {
public:
    static constexpr float cupRadius = 0.2f, cupDepth = 0.5f;

    Ground(const Course& course, const Terrain& terrain);

    void BuildLook(MeshBuilder& mesh, const Palette& colors);
    void BuildCollider(MeshBuilder& mesh);

    /// Lines of the grid, by x and by z.
    const std::vector<float>& Columns() const { return columns; }
    const std::vector<float>& Rows() const { return rows; }

private:
    struct Point {
        Vector2 place;
        float height;
        bool onEdge;  // lies on a line that was cut and must stay there
    };
    struct Triangle {
        uint32_t corners[3];
    };
    enum class Kind { Around, Fairway, Green, Painted, Water, Ice, Slope };
    using Line = std::function<float(Vector2)>;

    void MakeGrid();
    void RefineGrid(const Course::Patch& patch);
    void Cut(const Line& line);
    void CutPaint(const Line& line, float exactness = 0.03f);
    void CutRing(float radius);
    void Split(const std::vector<float>& values, bool onGround);
    uint32_t Between(uint32_t a, uint32_t b, float t, bool onGround);
    void CutRegions();
    Vector2 Middle(const Triangle& triangle) const;
    Vector3 At(uint32_t point) const { return {points[point].place.x, points[point].height, points[point].place.y}; }
    Kind KindAt(Vector2 place) const;
    const Course::Patch* PaintedAt(Vector2 place) const;
    Color ColorAt(Vector2 middle, Vector2 place, const Palette& colors) const;
    Color TargetAt(Vector2 place, const Color& turf, const Palette& colors) const;
    bool HasBrook() const;
    bool IsCliff() const;
    float WallFrom() const;
    bool IsWall(Vector2 place) const;
    float LayerHeight(const Point& point) const;
    void CutLayers();
    const char* LayerOf(const Triangle& triangle) const;
    Color TurfAt(Kind kind, Vector2 place, const Palette& colors) const;

    void BuildKerb(MeshBuilder& mesh, const Color& side, const Color& top) const;
    void BuildCupTurf(MeshBuilder& mesh, const Color& ground) const;
    void BuildCup(MeshBuilder& mesh, const Color& wall, const Color& rim) const;
    void BuildLip(MeshBuilder& mesh, const Color& paint) const;
    Vector3 CupCircle(int side, float radius, float depth) const;
    float PondLevel(Vector2 place) const;
    void BuildWater(MeshBuilder& mesh, const Color& color) const;
    void BuildZones(MeshBuilder& mesh) const;
    Vector2 Rim(const Course::Patch& patch, float round, float beyond) const;

    const Course& course;
    const Terrain& terrain;
    std::vector<Point> points;
    std::vector<Triangle> triangles;
    std::vector<float> columns, rows;
};
