#pragma once

#include <functional>
#include <vector>

#include "ui/scrolling/ScrollerController.h"

/// Fills a vertical paged scroller with a list of any length: only the items around the actual one have objects.
///
///     <pages type="LanguagesContent" horizontal="false" itemSize="80"> item template </pages>
class ScrollerContentBase : public Component {
public:
    Ref<SceneObject> itemTemplate;  // the scroller's first child when nothing else was named
    Ref<ScrollerController> scrollerController;
    int scrollerPlus = 4;  // spare items above and below the window

    bool FillingScroller() const { return fill.IsRunning(); }
    void StopFillScrollerTask();
    int HowManyItemsOnScreen();

    void Signal_OnActualItemChanged(int idx);
    void OnWake() override { Initialize(); }
    void OnDisable() override { StopFillScrollerTask(); }

protected:
    virtual int EntryCount() const = 0;
    virtual void SetupItem(SceneObject& item, int entry) = 0;
    void Fill(int actualItemIdx);

private:
    Routine FillTask(int actualItemIdx);
    void Initialize();
    int WindowSize() { return HowManyItemsOnScreen() + 2 * scrollerPlus; }
    void AddItem(int number);
    void Finish();

    RoutineHandle fill;
    std::vector<int> shown;  // the entry of each item object; -1 for none
    bool initialized = false, switchesItemsOff = true;
};

/// The content for entries of one type. Derive from it, register the class with ScrollerContentBase, and set OnSetupItem before the first
/// fill.
template <typename T>
class ScrollerContent : public ScrollerContentBase {
public:
    using OnSetupItemDelegate = std::function<void(SceneObject& item, int index)>;
    NotCloned<OnSetupItemDelegate> OnSetupItem;

    /// Takes a few frames for a long list.
    void FillScroller(std::vector<T> entries, int actualItemIdx = 0) {
        scrollerEntries = std::move(entries);
        Fill(actualItemIdx);
    }
    const std::vector<T>& Entries() const { return scrollerEntries; }

protected:
    int EntryCount() const override { return static_cast<int>(scrollerEntries.size()); }
    void SetupItem(SceneObject& item, int entry) override {
        if (*OnSetupItem) (*OnSetupItem)(item, entry);
    }

private:
    std::vector<T> scrollerEntries;
};
