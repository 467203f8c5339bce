#include "menu/UIBoxesBar.h"

#include <algorithm>

#include "core/text/Translation.h"
#include "engine/canvas/Text.h"
#include "engine/objects/Layout.h"
#include "menu/doors/Boxes.h"

REGISTER(UIBoxesBar) {
    FIELDS(boxItem, parents, emptySlotsGo);
}

void UIBoxesBar::Setup(bool updatingForLanguage) {
    openingSlot = nullptr;
    boxItemList.resize(parents.size());
    for (const Ref<SceneObject>& placeholder : emptySlotsGo)
        if (Text* label = placeholder->GetInChildren<Text>(true)) label->SetText(Translation::Text("timed_bags_free_slot"));

    IBoxes* boxes = RoomAbove<IBoxes>();
    if (!boxes) return;
    boxes->OnTimedBoxStateChanged.WhileActive(this, &UIBoxesBar::OnTimedBoxStateChanged);
    std::vector<IBoxes::Slot> slots = boxes->TimedBoxesSlots();
    for (size_t i = 0; i < std::min(slots.size(), parents.size()); i++) {
        ShowSlot(i, slots[i] != IBoxes::Slot::Empty, updatingForLanguage);
        if (slots[i] == IBoxes::Slot::Unlocking) openingSlot = boxItemList[i];
    }
}

void UIBoxesBar::ShowSlot(size_t slot, bool isFilled, bool updatingForLanguage) {
    constexpr float scale = 1.12f;
    Ref<IBoxItem>& item = boxItemList[slot];
    if (isFilled && !item) {
        SceneObject* made = Layout::Create(boxItem, parents[slot].Get());
        if (made) made->SetLocalScale(Vector3::one * scale);
        item = made ? made->Get<IBoxItem>() : nullptr;
    } else if (!isFilled && item) {
        dynamic_cast<Component&>(*item).Object().Destroy();
        item = nullptr;
    }
    if (item) item->Setup(static_cast<int>(slot), updatingForLanguage);
    if (slot < emptySlotsGo.size()) emptySlotsGo[slot]->SetActive(!item);
}

void UIBoxesBar::OnClose() {
    openingSlot = nullptr;
    for (size_t i = 0; i < boxItemList.size(); i++) ShowSlot(i, false, false);
}

/// The home page has hidden, and sets the bar up when it comes back.
void UIBoxesBar::OnDisable() {
    for (const Ref<IBoxItem>& item : boxItemList)
        if (item) item->StopAnimation();
}

void UIBoxesBar::OnFrame() {
    if (openingSlot) openingSlot->UpdateTextOnOpening();
}
