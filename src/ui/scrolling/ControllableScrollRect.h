#pragma once

#include "engine/canvas/ScrollView.h"

/// A scroll view whose drags can be refused, or cut off while they are under way.
class ControllableScrollRect final : public ScrollView {
public:
    Event<> OnUserDrag;  // a drag begins
    bool CanStartDrag = true, CanContinueDrag = true;

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
};
