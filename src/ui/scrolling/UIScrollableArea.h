#pragma once

#include <any>

#include "engine/objects/Component.h"

class UISectionScroller;

/// A section of a long screen. The scroller makes it from a template and calls these steps; each of them should take a few milliseconds at
/// most. None of them may replace the sections: a screen does that between frames or from a tap.
class UIScrollableArea : public Component {
public:
    /// Which part of the section comes to the middle of the window when the scroller goes to it, 0 (top) to 1. With 1 exactly, its top goes
    /// to the top of the window.
    float scrollAnchor = 0.58f;

    /// Asked once, right after it was made: false leaves it out.
    virtual bool ShouldExist() { return true; }
    virtual void OnCreate(const std::any& data, UISectionScroller& scroller) = 0;
    virtual void OnRefreshData(const std::any& /*data*/) {}
    /// Builds one part after the other: phase 0, 1, 2 ... True when everything stands.
    virtual bool OnInstantiate(int phase) = 0;
    /// Comes into sight, part by part. True when all of it is there.
    virtual bool OnShow(int /*phase*/, bool /*fromAbove*/) { return true; }
    virtual void OnHide() {}
    virtual void OnDestroying() {}
    virtual void OnScroll(float /*from*/, float /*to*/) {}
};
