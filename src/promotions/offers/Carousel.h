#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Orv_PromotionSystem {

/// Something that takes its turn in a carousel. It tells when its time is over.
class CarouselItem {
public:
    explicit CarouselItem(std::string id, int priority = 0) : itemId(std::move(id)), priority(priority) {}
    virtual ~CarouselItem() = default;

    const std::string& ItemId() const { return itemId; }
    int Priority() const { return priority; }

    virtual void NotifyActivation(bool advanceForward) = 0;
    virtual void Update(float /*seconds*/) {}
    virtual void DeactivateImmediately() = 0;

    std::function<void(const std::string& itemId, bool advanceForward)> Deactivated;  // the carousel's

private:
    std::string itemId;
    int priority;
};

/// Items that take turns, the most important first. What is added or removed comes and goes between two turns.
class Carousel {
public:
    using Item = std::shared_ptr<CarouselItem>;

    const Item& CurrentItem() const { return currentItem; }
    const std::vector<Item>& GetPresentableItems() const { return presentableItems; }

    void AddItem(const Item& item);
    /// The current one ends at once.
    void RemoveItem(const std::string& itemId);
    void Refresh();
    void AdvanceCurrentItem(bool advanceForward);
    void Update(float seconds);
    void Restart();

private:
    void OnItemDeactivated(const std::string& itemId, bool advanceForward);

    std::vector<Item> addedItems, presentableItems;
    std::vector<std::string> itemsToRemove;
    Item currentItem;
};

}  // namespace Orv_PromotionSystem
