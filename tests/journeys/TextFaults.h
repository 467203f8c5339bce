#pragma once

#include <gtest/gtest.h>

#include <set>
#include <string>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/RectPlace.h"
#include "engine/canvas/Text.h"
#include "engine/device/Screen.h"

/// A text larger than its place, after all shrinking; empty when it fits.
inline std::string Fault(const Text& text) {
    constexpr float slack = 2, leastSize = 14;  // units
    const std::string& words = text.GetText();
    if (words.empty()) return {};
    const RectPlace& place = RectPlace::Of(text.Object());
    const float drawn = text.DrawnSize(), part = drawn / text.FontSize();
    const Canvas* canvas = place.GetCanvas();
    if (!canvas) return {};
    const float scale = text.Object().Scale().x / canvas->Object().Scale().x;
    if (drawn * scale < leastSize) return "is only " + std::to_string(static_cast<int>(drawn * scale)) + " units high";
    if (text.LineCount() == 1 && text.PreferredWidth() * part > place.Width() + slack) return "is wider than its place";
    if (text.GetInParents<Mask>()) return {};  // the player scrolls to it
    const Rect area = place.Area();
    const float left = place.ToScreen({area.XMin(), 0}).x, right = place.ToScreen({area.XMax(), 0}).x;
    if (left < -slack || right > Screen::Size().x + slack) return "leaves the screen";
    return {};
}

inline void FindFaults(const SceneObject& object, const std::set<std::string>& cutOff, std::set<std::string>& faults) {
    if (!object.IsActive() || object.Scale().x == 0) return;
    const Text* text = object.Get<Text>();
    if (text && cutOff.contains(text->GetText())) return;
    if (const std::string fault = text ? Fault(*text) : ""; !fault.empty())
        faults.insert((object.Parent() ? object.Parent()->name + "/" : "") + object.name + " \"" + text->GetText() + "\" " + fault);
    for (const SceneObject* child : object.Children()) FindFaults(*child, cutOff, faults);
}

/// Everything that is written on this object and below it can be read, but for names that may end in "…".
inline void ExpectTextsFit(const SceneObject& object, const std::set<std::string>& cutOff = {}) {
    std::set<std::string> faults;
    FindFaults(object, cutOff, faults);
    for (const std::string& fault : faults) ADD_FAILURE() << fault;
}
