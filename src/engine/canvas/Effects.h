#pragma once

#include "engine/canvas/Graphic.h"

/// Changes the triangles of the graphics on its object, each time they are built anew.
/// Outline, Shadow and TextGradient stand ready; an effect of one's own needs only Change.
class MeshEffect : public CanvasElement {
public:
    virtual void Change(CanvasMesh& mesh) = 0;
    /// Texts draw some effects themselves, letter by letter.
    virtual bool IsDrawnByTexts() const { return false; }
    /// After a change of the effect's own values.
    void MarkForRebuild();
    void OnEnable() override { MarkForRebuild(); }
    void OnDisable() override { MarkForRebuild(); }
};

/// A line around the letters of a text. Pictures have none: their sprites bring their own.
class Outline final : public MeshEffect {
public:
    const Color& GetColor() const { return color; }
    void SetColor(const Color& value);
    float Width() const { return width; }
    void SetWidth(float units);
    void Change(CanvasMesh&) override {}
    bool IsDrawnByTexts() const override { return true; }

private:
    Color color{0.09f, 0.2f, 0.3f, 1};
    float width = 2;
};

/// The same once more, behind and a little aside. Behind a picture it takes on the picture's colours, unless it is black.
class Shadow final : public MeshEffect {
public:
    const Color& GetColor() const { return color; }
    void SetColor(const Color& value);
    Vector2 Offset() const { return offset; }
    void SetOffset(Vector2 units);
    void Change(CanvasMesh& mesh) override;
    bool IsDrawnByTexts() const override { return true; }

private:
    Color color{0, 0, 0, 0.35f};
    Vector2 offset{0, -2};
};

/// Two colours from top to bottom, multiplied with what is there.
class TextGradient final : public MeshEffect {
public:
    const Color& Top() const { return top; }
    const Color& Bottom() const { return bottom; }
    void SetTop(const Color& value);
    void SetBottom(const Color& value);
    void SetColors(const Color& newTop, const Color& newBottom);
    void Change(CanvasMesh& mesh) override;
    bool IsDrawnByTexts() const override { return true; }

    /// What the gradient makes of a colour at a height, 0 (bottom) to 1.
    Color32 At(float height, Color32 color) const;

private:
    Color top, bottom;
};
