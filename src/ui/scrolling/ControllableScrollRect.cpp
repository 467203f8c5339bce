#include "ui/scrolling/ControllableScrollRect.h"

REGISTER(ControllableScrollRect, ScrollView) {}

void ControllableScrollRect::OnBeginDrag(PointerEvent& event) {
    if (!CanStartDrag) return;
    OnUserDrag.Raise();
    ScrollView::OnBeginDrag(event);
}
void ControllableScrollRect::OnDrag(PointerEvent& event) {
    if (CanContinueDrag) ScrollView::OnDrag(event);
}
void ControllableScrollRect::OnEndDrag(PointerEvent& event) {
    ScrollView::OnEndDrag(event);  // also after a cut: else it would never let go
    if (!CanContinueDrag) StopMovement();
}
