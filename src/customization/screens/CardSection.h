#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "customization/screens/ItemGrid.h"
#include "customization/screens/UICustomizationTabsPage.h"

/// A section of cards of one class, from the page's pool. It is made for a kind of things: the clubs of a terrain, a group of things for
/// the ball.
template <typename Card, typename Kind>
class CardSection : public ItemGrid {
protected:
    struct Entry {
        int id;
        double order;  // the highest comes first
    };
    Kind kind{};

    /// What there is to show.
    virtual std::vector<Entry> Find() const = 0;
    /// A card of the pool, whose taps nobody hears yet.
    virtual void Fill(Card& card, int id) = 0;

    template <typename Action>
    void ForCards(Action action) const {
        ForCells([&](SceneObject& cell) { action(*cell.Get<Card>()); });
    }

private:
    void TakeData(const std::any& data) override { kind = std::any_cast<Kind>(data); }

    int Load() override {
        std::vector<Entry> found = Find();
        std::ranges::stable_sort(found, std::greater(), &Entry::order);
        std::vector<int> sorted;
        for (const Entry& entry : found) sorted.push_back(entry.id);
        // What is looked at keeps its place, unless there are other things now.
        if (!std::ranges::is_permutation(sorted, ids)) ids = std::move(sorted);
        return static_cast<int>(ids.size());
    }

    Vector2 CellSize() const override { return RectPlace::Of(Page().template Template<Card>().Object()).Size(); }

    SceneObject& TakeCell(int index) override {
        Card& card = Page().template Pool<Card>().GetItemFromPool();
        card.IndexInScroller = index + 1;
        card.OnClick.Clear();
        Fill(card, ids[static_cast<size_t>(index)]);
        return card.Object();
    }

    void ReturnCell(SceneObject& cell) override {
        UICustomizationTabsPage& page = Page();
        page.template Pool<Card>().ReleaseItem(*cell.Get<Card>());
        cell.SetParent(&page.Object(), Keep::Local);
    }

    std::vector<int> ids;  // in the order of the cells
};
