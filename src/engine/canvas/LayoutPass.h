#pragma once

#include "engine/canvas/RectPlace.h"

class LayoutGroup;

/// Settles the sizes and places that depend on content: of everything that was marked, and only of that.
class LayoutPass {
public:
    static void Mark(RectPlace& place);
    /// A size or pivot changed: whatever depends on it settles again, unless the pass at work gets there anyway.
    static void SizeChanged(RectPlace& place);
    /// Settles what is marked. Costs next to nothing when that is nothing.
    static void Run();
    /// Settles one rectangle and what its size depends on, also outside of any scene.
    static void Run(RectPlace& place);
    static void Forget();

    /// Groups notice children that came, went or moved.
    static void Watch(LayoutGroup& group);
    static void Unwatch(LayoutGroup& group);

    static float Least(const RectPlace& place, int axis);
    static float Preferred(const RectPlace& place, int axis);
    static float Flexible(const RectPlace& place, int axis);

    /// How often anything was settled; stands still while nothing changes.
    static uint64_t SettledCount();

private:
    static void MarkChangedGroups();
    static LayoutGroup* GroupOf(const RectPlace& place);
    static RectPlace& Top(RectPlace& place);
    static void Settle(RectPlace& top);
    static void SettleAlong(RectPlace& place, int axis, bool placedByGroup);
    static void Ask(const RectPlace& place, int axis);
    static bool FitsContent(const RectPlace& place, int axis);
};
