#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"

class IBoxItem;

/// The four slots for boxes that take time to open.
class UIBoxesBar final : public Component {
public:
    std::string boxItem = "UIBoxItem";           // layout of a slot that holds a box
    std::vector<Ref<SceneObject>> parents;       // where they stand, slot by slot
    std::vector<Ref<SceneObject>> emptySlotsGo;  // shown where there is no box

    void Setup(bool updatingForLanguage);
    void OnClose();

    void OnEnable() override { Setup(false); }
    void OnDisable() override;
    void OnFrame() override;

private:
    void OnTimedBoxStateChanged() { Setup(false); }
    void ShowSlot(size_t slot, bool isFilled, bool updatingForLanguage);

    std::vector<Ref<IBoxItem>> boxItemList;  // slot by slot
    Ref<IBoxItem> openingSlot;
};
