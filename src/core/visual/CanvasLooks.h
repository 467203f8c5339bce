#pragma once

#include "engine/canvas/Effects.h"
#include "engine/canvas/RectPlace.h"
#include "engine/data/Enumeration.h"

/// Keeps an image in a colour that clips can move.
class ImageColor final : public Component {
public:
    Color ImgColor;
    void OnFrame() override;
};

/// Two colours across a graphic, in place of its own.
class UIGradient final : public MeshEffect {
public:
    enum class Type { Vertical = 0, Horizontal = 1 };

    Type GradientType = Type::Vertical;
    float Offset = 0;  // moves the colours towards the end, as a part of the whole

    /// At the top or right edge.
    const Color& StartColor() const { return startColor; }
    void SetStartColor(const Color& value);
    /// At the bottom or left edge.
    const Color& EndColor() const { return endColor; }
    void SetEndColor(const Color& value);

    void Change(CanvasMesh& mesh) override;

private:
    Color startColor = Color::white, endColor = Color::black;
};
VALUE_NAMES(UIGradient::Type, Vertical, Horizontal)

/// As wide as its content would like, up to a limit.
class CustomContentSizeFitter final : public Component {
public:
    float maxSize = 100;
    void OnFrame() override;
};
