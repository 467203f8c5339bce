#include "ui/scrolling/ScrollUtilities.h"

REGISTER(ScrollRectSpeedTweaker) {
    FIELDS(speedEndDragMultiplier, targetScrollRect);
}
REGISTER(RecyclingListSnap) {
    FIELDS(velocityThreshold, positiveVelocityThreshold, scrollDuration, normalizedOffsetFromStart);
}

void ScrollRectSpeedTweaker::OnWake() {
    if (!targetScrollRect) targetScrollRect = Get<ScrollView>();
}
void ScrollRectSpeedTweaker::OnEndDrag(PointerEvent&) {
    if (targetScrollRect) targetScrollRect->SetVelocity(targetScrollRect->Velocity() * speedEndDragMultiplier);
}

void RecyclingListSnap::OnStart() {
    adapterRef = Get<IListSnap>();
}

void RecyclingListSnap::OnBeginDrag() {
    canSnap = false;
    if (adapterRef) adapterRef->ICancelAnimations();
}

void RecyclingListSnap::CheckScrollingBehavior() {
    if (!adapterRef || adapterRef->IGetItemsCount() == 0) return;
    float velocity = adapterRef->IGetCurrentVelocity().y;
    IListSnap::Visible item = adapterRef->IGetVisibleItemViewsHolder(0);
    if (item.itemIndex < 0) return;
    bool isPulledPastStart = item.itemIndex == 0 && item.positionY < 0;
    if (isPulledPastStart) return adapterRef->ISetLastScrollIndex(0);
    if (std::abs(velocity) > velocityThreshold || !canSnap || adapterRef->IGetIsDragging()) return;

    if (velocity > positiveVelocityThreshold) {
        IListSnap::Visible next = adapterRef->IGetVisibleItemViewsHolder(1);
        if (next.itemIndex >= 0) item = next;
    }
    canSnap = false;
    adapterRef->ISmoothScrollTo(item.itemIndex, scrollDuration, normalizedOffsetFromStart);
    adapterRef->ISetLastScrollIndex(item.itemIndex);
}
