#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/canvas/Sprite.h"

/// How a picture fills its rectangle.
enum class ImageLook {
    Auto,    // stretched; a sprite with borders keeps their size
    Simple,  // stretched as a whole
    Tiled,   // repeated at its own size
    Filled,  // only a part of it, see SetFill
};
VALUE_NAMES(ImageLook, Auto, Simple, Tiled, Filled)

/// Where the visible part of a filled picture begins.
enum class FillFrom { Left, Right, Top, Bottom, Clockwise, CounterClockwise };
VALUE_NAMES(FillFrom, Left, Right, Top, Bottom, Clockwise, CounterClockwise)

/// A picture on a canvas. Without a sprite it is a plain rectangle in its colour.
class ImageView final : public Graphic, public SizeSource {
public:
    Sprite* GetSprite() const { return sprite.Get(); }
    void SetSprite(Sprite* value);
    /// A name that doesn't exist shows nothing of a picture.
    void SetSpriteNamed(const std::string& name);

    ImageLook Look() const { return look; }
    void SetLook(ImageLook value);
    void SetKeepsAspect(bool on);
    /// Fills the whole rectangle without distortion; what is too much of the picture is cut off on both sides.
    void SetCrops(bool on);

    /// The visible part, 0..1; counts when the look is Filled, which setting it brings about.
    float Fill() const { return fill; }
    void SetFill(float part);
    void SetFillFrom(FillFrom from);

    /// Rounds the corners, for photos: units, at most half the shorter side.
    void SetRounding(float radius);
    void SetMirrored(bool on);

    void BuildMesh(CanvasMesh& mesh, float pixelsPerUnit) override;
    SizeWish WishedSize(int axis) const override;

private:
    void BuildPart(CanvasMesh& mesh, Rect place, Rect area) const;
    void BuildNinePart(CanvasMesh& mesh, const Rect& place, const Rect& area) const;
    void BuildTiles(CanvasMesh& mesh, const Rect& place, const Rect& area) const;
    void BuildPie(CanvasMesh& mesh, const Rect& place, const Rect& area) const;
    void BuildRounded(CanvasMesh& mesh, const Rect& place, const Rect& area, float pixelsPerUnit) const;

    Ref<Sprite> sprite;
    ImageLook look = ImageLook::Auto;
    FillFrom fillFrom = FillFrom::Left;
    float fill = 1, rounding = 0;
    bool keepsAspect = false, crops = false, mirrored = false;
};
