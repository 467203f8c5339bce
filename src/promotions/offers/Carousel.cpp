#include "promotions/offers/Carousel.h"

#include <algorithm>
#include <utility>

namespace Orv_PromotionSystem {

void Carousel::AddItem(const Item& item) {
    if (std::ranges::find(addedItems, item->ItemId(), &CarouselItem::ItemId) != addedItems.end()) return;
    item->SetDeactivationListener(this);
    addedItems.push_back(item);
}

void Carousel::RemoveItem(const std::string& itemId) {
    itemsToRemove.push_back(itemId);
    const Item current = currentItem;
    if (current && current->ItemId() == itemId) current->DeactivateImmediately();
}

void Carousel::Refresh() {
    std::ranges::move(std::exchange(addedItems, {}), std::back_inserter(presentableItems));
    for (const std::string& id : std::exchange(itemsToRemove, {})) {
        const auto item = std::ranges::find(presentableItems, id, &CarouselItem::ItemId);
        if (item == presentableItems.end()) continue;
        const Item removed = *item;
        presentableItems.erase(item);
        removed->Dispose();
    }
    std::ranges::stable_sort(presentableItems, std::greater(), &CarouselItem::Priority);
    if (!currentItem) AdvanceCurrentItem(true);
}

int Carousel::CurrentItemIndex() const {
    const auto found = std::ranges::find(presentableItems, currentItem);
    return found == presentableItems.end() ? -1 : static_cast<int>(found - presentableItems.begin());
}

void Carousel::AdvanceCurrentItem(bool advanceForward) {
    if (presentableItems.empty()) return;
    const auto count = std::ssize(presentableItems);
    const auto to = CurrentItemIndex() + (advanceForward ? 1 : -1);
    currentItem = presentableItems[static_cast<size_t>(to < 0 ? count - 1 : to % count)];
    Item(currentItem)->NotifyActivation(advanceForward);
}

void Carousel::Update(float seconds) {
    if (const Item current = currentItem) current->Update(seconds);
}

void Carousel::Restart() {
    if (const Item current = std::exchange(currentItem, nullptr)) current->DeactivateImmediately();
}

void Carousel::Reset() {
    currentItem = nullptr;
    itemsToRemove.clear();
    for (std::vector<Item>* items : {&presentableItems, &addedItems})
        for (const Item& item : std::exchange(*items, {})) item->Dispose();
}

void Carousel::OnItemDeactivated(const std::string& itemId, bool advanceForward) {
    Refresh();
    if (presentableItems.empty())
        currentItem = nullptr;
    else if (currentItem && currentItem->ItemId() == itemId)
        AdvanceCurrentItem(advanceForward);
}

}  // namespace Orv_PromotionSystem
