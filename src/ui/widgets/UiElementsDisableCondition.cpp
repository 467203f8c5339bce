#include "ui/widgets/UiElementsDisableCondition.h"

#include <algorithm>

#include "config/player/PlayerData.h"
#include "ui/RoomsAbove.h"

REGISTER(UiElementsDisableCondition) {
    FIELDS(buttons, displayObjects, condition, itemsId, purchaseProductId);
}

void UiElementsDisableCondition::ReloadComponent() {
    EvaluateCondition();
    IsReady = true;
}

void UiElementsDisableCondition::EvaluateCondition() {
    if (condition == Condition::SingleItemOwned) return SetElements(!OwnsAny());
    if (condition == Condition::AllItemsOwned) return SetElements(OwnsAny());
    const IStoreAvailability* store = RoomAbove<IStoreAvailability>();
    std::optional<bool> available = store ? store->IsAvailable(purchaseProductId) : std::nullopt;
    if (available) SetElements(*available);
}

bool UiElementsDisableCondition::OwnsAny() const {
    const PlayerData* player = PlayerData::Instance();
    if (!player || !player->DataAreReady) return false;
    return std::ranges::any_of(itemsId, [&](int id) { return player->UserProducts->IsProductOwned(id); });
}

void UiElementsDisableCondition::SetElements(bool on) {
    for (const Ref<Button>& button : buttons)
        if (button) button->SetInteractable(on);
    for (const Ref<SceneObject>& object : displayObjects)
        if (object) object->SetActive(on);
}
