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

/// A list whose rows have a component that shows an item by itself: `void Row::Setup(const T&)`. An adapter has nothing to add:
///
///     class FriendsListAdapter final : public ListOfRows<UIFriendItem, UIFriendData> {};
template <typename Row, typename T>
class ListOfRows : public ListAdapter<T> {
public:
    std::unique_ptr<RowHolder> CreateViewsHolder(int itemIndex) override { return this->template NewHolder<Holder>(itemIndex); }
    void UpdateViewsHolder(RowHolder& row) override { static_cast<Holder&>(row).shown->Setup(this->Data[row.itemIndex]); }

    /// Those in sight, from the first to the last.
    std::vector<Ref<Row>> VisibleRows() const {
        std::vector<Ref<Row>> rows;
        for (int i = 0; i < this->VisibleCount(); i++) rows.push_back(static_cast<Holder*>(this->VisibleHolder(i))->shown);
        return rows;
    }

protected:
    ListOfRows() = default;
    ListOfRows(const ListOfRows&) = default;

private:
    struct Holder final : RowHolder {
        Ref<Row> shown;
        void CollectViews() override { shown = root->template Get<Row>(); }
    };
};
