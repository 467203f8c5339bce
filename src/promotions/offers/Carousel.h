#pragma once

#include <memory>
#include <string>
#include <vector>

namespace Orv_PromotionSystem {

class CarouselItemDeactivationListener {
public:
    virtual ~CarouselItemDeactivationListener() = default;
    virtual void OnItemDeactivated(const std::string& itemId, bool advanceForward) = 0;
};

/// Something that takes its turn in a carousel, and says when its turn is over.
class CarouselItem {
public:
    explicit CarouselItem(std::string id, int priority = 0) : itemId(std::move(id)), priority(priority) {}
    virtual ~CarouselItem() = default;

    const std::string& ItemId() const { return itemId; }
    int Priority() const { return priority; }
    void SetDeactivationListener(CarouselItemDeactivationListener* listener) { deactivationListener = listener; }

    /// Its turn begins.
    virtual void NotifyActivation(bool advanceForward) = 0;
    virtual void ResetLogic() {}
    virtual void PauseLogic() {}
    virtual void ResumeLogic() {}
    virtual void Update(float /*seconds*/) {}
    virtual void DeactivateImmediately() = 0;
    /// It has left the carousel.
    virtual void Dispose() {}

protected:
    /// Its turn is over.
    void OnDeactivated(bool advanceForward) {
        if (deactivationListener) deactivationListener->OnItemDeactivated(itemId, advanceForward);
    }

private:
    std::string itemId;
    int priority;
    CarouselItemDeactivationListener* deactivationListener = nullptr;
};

/// Items that take turns, the most important first. What is added or removed comes and goes between two turns.
class Carousel final : public CarouselItemDeactivationListener {
public:
    using Item = std::shared_ptr<CarouselItem>;

    const Item& CurrentItem() const { return currentItem; }
    int CurrentItemIndex() const;  // -1 for none
    const std::vector<Item>& GetPresentableItems() const { return presentableItems; }

    void AddItem(const Item& item);
    /// The current one ends at once.
    void RemoveItem(const std::string& itemId);
    void Refresh();
    void AdvanceCurrentItem(bool advanceForward);
    void Update(float seconds);
    /// From the first one on, at the next refresh.
    void Restart();
    /// Without any items.
    void Reset();
    void OnItemDeactivated(const std::string& itemId, bool advanceForward) override;

private:
    std::vector<Item> addedItems, presentableItems;
    std::vector<std::string> itemsToRemove;
    Item currentItem;
};

}  // namespace Orv_PromotionSystem
