#include "ui/scrolling/ScrollerContent.h"

#include <cmath>

#include "engine/data/Text.h"

REGISTER(ScrollerContentBase) {
    FIELDS(itemTemplate, scrollerController, scrollerPlus);
    METHODS(Signal_OnActualItemChanged);
}

namespace {
constexpr int itemsPerFrame = 13;
constexpr float parkedAt = -5;  // before the list, out of sight
}  // namespace

void ScrollerContentBase::Initialize() {
    if (std::exchange(initialized, true)) return;
    if (!scrollerController) scrollerController = Get<ScrollerController>();
    Expect(scrollerController && scrollerController->scrollerContent, "the content of a scroller needs the scroller");
    SceneObject& content = scrollerController->scrollerContent->Object();
    if (!itemTemplate && content.ChildCount() > 0) itemTemplate = content.Child(0);
    Expect(static_cast<bool>(itemTemplate), "the content of a scroller needs the template of an item");
    itemTemplate->SetActive(false);
    if (itemTemplate->Parent() == &content) itemTemplate->SetParent(&Object(), Keep::Local);  // it is no item itself
    scrollerController->onActualItemIdxChanged.AddTarget(Object(), "Signal_OnActualItemChanged");
}

int ScrollerContentBase::HowManyItemsOnScreen() {
    Initialize();
    return static_cast<int>(scrollerController->Place().Height() / (scrollerController->itemSize + scrollerController->itemsSpace));
}

void ScrollerContentBase::Fill(int actualItemIdx) {
    StopFillScrollerTask();
    fill = Start(FillTask(actualItemIdx));
}

void ScrollerContentBase::StopFillScrollerTask() {
    if (!FillingScroller()) return;
    fill.Stop();
    Finish();
}

void ScrollerContentBase::Finish() {
    if (!scrollerController || !scrollerController->scrollerContent) return;  // the screen is going away
    scrollerController->snappingOn = true;
    scrollerController->disactivateItemsOutOfScroll = switchesItemsOff;
    scrollerController->scrollerContent->Object().SetActive(EntryCount() > 0);
}

Routine ScrollerContentBase::FillTask(int actualItemIdx) {
    Initialize();
    ScrollerController& scroller = *scrollerController;
    switchesItemsOff = scroller.disactivateItemsOutOfScroll;
    scroller.snappingOn = scroller.disactivateItemsOutOfScroll = false;
    scroller.scrollerContent->Object().SetActive(false);
    scroller.offset = std::trunc(scroller.Place().Height() / 2 - scroller.itemSize / 2);  // the actual item stands at the top
    co_await NextFrame();

    for (int made = 1; scrollerController->ItemsPoolSize() < WindowSize(); made++) {
        AddItem(scrollerController->ItemsPoolSize() + 1);
        scrollerController->CollectItems();
        if (made % itemsPerFrame == 0) co_await NextFrame();
    }
    Finish();
    scrollerController->Init(EntryCount());
    shown.assign(scrollerController->ItemsPoolSize(), -1);
    fill = {};  // from here on the items follow the scroller
    scrollerController->SetScrollActualItemIdx(actualItemIdx >= 0 && actualItemIdx < EntryCount() ? actualItemIdx : 0);
}

void ScrollerContentBase::AddItem(int number) {
    SceneObject& item = SceneObject::Clone(*itemTemplate, &scrollerController->scrollerContent->Object());
    item.name = Format("item{}", number);
    item.SetActive(true);
    RectPlace& place = RectPlace::Of(item);
    place.SetAnchoredPosition({0, 0});
    place.SetHeight(scrollerController->itemSize);
}

/// Entry e is shown by object e modulo their number: those that stay in the window keep their objects.
void ScrollerContentBase::Signal_OnActualItemChanged(int idx) {
    const int count = static_cast<int>(shown.size());
    if (FillingScroller() || count == 0) return;
    for (int entry = idx - scrollerPlus; entry < idx - scrollerPlus + count; entry++) {
        int object = (entry % count + count) % count;
        SceneObject* item = scrollerController->ItemsPool()[object].Get();
        bool exists = entry >= 0 && entry < EntryCount();
        if (!item || (exists && shown[object] == entry)) continue;
        shown[object] = exists ? entry : -1;
        RectPlace::Of(*item).SetAnchoredPosition(scrollerController->IdxToLocalPosition(exists ? static_cast<float>(entry) : parkedAt));
        if (exists) SetupItem(*item, entry);
    }
}
