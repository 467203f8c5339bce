#pragma once

#include <memory>
#include <string>

#include "engine/data/Enumeration.h"
#include "engine/math/Curve.h"
#include "engine/math/Gradient.h"
#include "engine/picture/FlatRenderer.h"

/// How a texture lies along a line: once over its whole length, again after every unit, once over each piece, or once for each piece
/// whatever its length.
enum class LineTexture { Stretch, Tile, DistributePerSegment, RepeatPerSegment };
VALUE_NAMES(LineTexture, Stretch, Tile, DistributePerSegment, RepeatPerSegment)

/// A band through points that always turns its broad side to the camera. Width and colour run along it from the first point (0) to the last
/// (1).
class Strip : public FlatRenderer {
public:
    float widthMultiplier = 1;
    Curve width = Curve::Constant(1);
    Gradient colors;
    LineTexture textureMode = LineTexture::Stretch;

    void SetStartColor(const Color& color) { colors = Gradient(color, EndColor()); }
    void SetEndColor(const Color& color) { colors = Gradient(StartColor(), color); }
    Color StartColor() const { return colors.At(0); }
    Color EndColor() const { return colors.At(1); }
    void SetStartWidth(float start) { width = Curve::Linear(0, start, 1, width.At(1)); }
    void SetEndWidth(float end) { width = Curve::Linear(0, width.At(0), 1, end); }

protected:
    const char* UsualMaterial() const override { return "line"; }
    /// Both in world places and in the same order.
    void BuildBand(const std::vector<Vector3>& points, const Camera& eye);
};
