#include "customization/screens/ItemsListAdapter.h"

#include "customization/screens/UICustomizationItem.h"

REGISTER(ItemsListAdapter, RecyclingList) {}

namespace {

class CustomizationItemViewsHolder final : public RowHolder {
public:
    Ref<UICustomizationItem> uiItem;
    void CollectViews() override { uiItem = root->Get<UICustomizationItem>(); }
};

}  // namespace

void ItemsListAdapter::Initialize(std::vector<int> items) {
    Data.ResetItems(std::move(items));
}

int ItemsListAdapter::GetActualItemIdx() const {
    const RowHolder* first = VisibleHolder(0);
    return first ? first->itemIndex : 0;
}

std::unique_ptr<RowHolder> ItemsListAdapter::CreateViewsHolder(int itemIndex) {
    return NewHolder<CustomizationItemViewsHolder>(itemIndex);
}

void ItemsListAdapter::UpdateViewsHolder(RowHolder& row) {
    static_cast<CustomizationItemViewsHolder&>(row).uiItem->Setup(Data[row.itemIndex]);
}

void ItemsListAdapter::ISmoothScrollTo(int itemIndex, float duration, float offsetFromStart) {
    const int seen = VisibleCount();
    SmoothScrollTo(itemIndex + seen / 2 - (seen % 2 == 0), duration, offsetFromStart, 0.5f);
}
