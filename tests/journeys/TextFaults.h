#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <string>
#include <vector>

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/RectPlace.h"
#include "engine/canvas/Text.h"
#include "engine/device/Screen.h"

/// It grows or shrinks right now, and has this size for a moment only.
inline bool IsOnSomethingSmallerThanUsual(const SceneObject& object) {
    const ClipPlayer* player = object.Get<ClipPlayer>();
    if (player && player->IsPlaying() && object.LocalScale().x < 1) return true;
    return object.Parent() && IsOnSomethingSmallerThanUsual(*object.Parent());
}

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
    if (drawn * scale < leastSize && !IsOnSomethingSmallerThanUsual(text.Object()))
        return "is only " + std::to_string(static_cast<int>(drawn * scale)) + " units high";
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

/// The place that its letters surely take on the screen. Of a text with several lines only its middle.
inline Rect WrittenArea(const Text& text) {
    const RectPlace& place = RectPlace::Of(text.Object());
    const Vector2 first = text.CaretAt(0), last = text.CaretAt(static_cast<int>(text.GetText().size()));
    const float middle = place.Area().Center().x, half = text.DrawnSize() / 2;
    const bool isLine = text.LineCount() == 1;
    const Vector2 low = place.ToScreen({isLine ? std::min(first.x, last.x) : middle - half, last.y}),
                  high = place.ToScreen({isLine ? std::max(first.x, last.x) : middle + half, first.y + half});
    constexpr float slack = 3;  // pixels
    return {low.x + slack, low.y, high.x - low.x - 2 * slack, high.y - low.y};
}

/// Buttons that lie over something written. `written` has the texts that were drawn before.
inline void FindCovered(const SceneObject& object, std::vector<const Text*>& written, std::set<std::string>& faults) {
    if (!object.IsActive() || object.Scale().x == 0) return;
    if (const ImageView* face = object.Get<Button>() ? object.GetInChildren<ImageView>() : nullptr) {
        const RectPlace& place = RectPlace::Of(face->Object());
        const Rect area = place.Area();
        const Vector2 low = place.ToScreen({area.XMin(), area.YMin()}), high = place.ToScreen({area.XMax(), area.YMax()});
        const bool coversAll = high.x - low.x > 0.98f * Screen::Size().x && high.y - low.y > 0.98f * Screen::Size().y;
        if (coversAll) written.clear();  // it dims all of that
        const bool isOpaque = face->GetColor().a > 0.9f;
        for (const Text* text : written)
            if (isOpaque && text->GetInParents<Mask>() == object.GetInParents<Mask>() &&
                Rect{low.x, low.y, high.x - low.x, high.y - low.y}.Overlaps(WrittenArea(*text)))
                faults.insert(text->Object().name + " \"" + text->GetText() + "\" lies behind the button " + object.name);
    }
    if (const Text* text = object.Get<Text>(); text && !text->GetText().empty()) written.push_back(text);
    for (const SceneObject* child : object.Children()) FindCovered(*child, written, faults);
}

/// Everything that is written on this object and below it can be read, but for names that may end in "…".
inline void ExpectTextsFit(const SceneObject& object, const std::set<std::string>& cutOff = {}) {
    std::set<std::string> faults;
    FindFaults(object, cutOff, faults);
    for (const std::string& fault : faults) ADD_FAILURE() << fault;
}

/// On no screen below this object does a button lie over something written.
inline void ExpectNothingCovered(const SceneObject& screens) {
    std::set<std::string> faults;
    for (const SceneObject* screen : screens.Children()) {
        std::vector<const Text*> written;
        FindCovered(*screen, written, faults);
    }
    for (const std::string& fault : faults) ADD_FAILURE() << fault;
}
