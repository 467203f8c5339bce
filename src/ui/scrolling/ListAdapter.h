#pragma once

#include "engine/canvas/RecyclingList.h"
#include "ui/scrolling/ScrollUtilities.h"

/// A recycling list that can settle on its rows: put a <RecyclingListSnap/> beside it. Base of the game's list adapters.
template <typename T>
class ListAdapter : public RecyclingListOf<T>, public IListSnap {
public:
    void ISmoothScrollTo(int itemIndex, float duration, float offsetFromStart) override {
        this->SmoothScrollTo(itemIndex, duration, offsetFromStart);
    }
    void ICancelAnimations() override { this->CancelScroll(); }
    Visible IGetVisibleItemViewsHolder(int n) override {
        const RowHolder* row = this->VisibleHolder(n);
        return row ? Visible{row->itemIndex, row->place->AnchoredPosition().y} : Visible{};
    }
    Vector2 IGetCurrentVelocity() override { return this->Velocity(); }
    int IGetItemsCount() override { return this->ItemCount(); }
    bool IGetIsDragging() override { return this->IsDragging(); }

    void OnBeginDrag(PointerEvent& event) override {
        if (RecyclingListSnap* snap = this->template Get<RecyclingListSnap>()) snap->OnBeginDrag();
        RecyclingList::OnBeginDrag(event);
    }
    void OnListEndDrag(PointerEvent&) override {
        if (RecyclingListSnap* snap = this->template Get<RecyclingListSnap>()) snap->OnEndDrag();
    }

protected:
    ListAdapter() = default;
    ListAdapter(const ListAdapter&) = default;
};
