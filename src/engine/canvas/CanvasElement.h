#pragma once

#include "engine/canvas/RectPlace.h"

/// Base of everything that stands on a canvas.
class CanvasElement : public Component {
public:
    /// The rectangle of its object.
    RectPlace& Place() const;
    /// Null outside a canvas.
    Canvas* GetCanvas() const { return Place().GetCanvas(); }

protected:
    void LayoutChanged() const { Place().MarkForLayout(); }

private:
    mutable NotCloned<RectPlace*> place;
};

/// A component that says how large its object would like to be. Values below 0 mean: no opinion.
struct SizeWish {
    float least = -1, preferred = -1, flexible = -1;
};
class SizeSource {
public:
    virtual ~SizeSource() = default;
    /// Along x (0) or y (1). When the height is asked for, the width is settled and can be read.
    virtual SizeWish WishedSize(int axis) const = 0;
};
