#include "customization/screens/UICustomizationEquipmentSectionSimple.h"

#include <algorithm>

#include "config/player/PlayerData.h"
#include "config/texts/LocalizationManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "customization/screens/UICustomizationItem.h"
#include "customization/screens/UICustomizationTabsPage.h"
#include "engine/data/Utf8.h"

REGISTER(UICustomizationEquipmentSectionSimple, ItemGrid) {}

void UICustomizationEquipmentSectionSimple::TakeData(const std::any& data) {
    group = std::any_cast<EquipmentUIGroups>(data);
}

int UICustomizationEquipmentSectionSimple::Load() {
    std::vector<std::pair<double, int>> found;
    for (const CustomizationItemData* item : CharacterCustomizationManager::Instance()->GetFilteredItems(group, false))
        if ((item->Config->CharacterMask & FilterBall) && (item->Config->FoundInBags || item->IsOwned()))
            found.emplace_back(-item->GetUISortingValue(), item->ID());
    std::sort(found.begin(), found.end());
    items.clear();
    for (const auto& [order, id] : found) items.push_back(id);
    return static_cast<int>(items.size());
}

std::string UICustomizationEquipmentSectionSimple::Title() const {
    return LocalizationManager::GetLocaleString("customizations_category_" + Utf8::Lower(std::string(::Name(group))));
}

Vector2 UICustomizationEquipmentSectionSimple::CellSize() const {
    return RectPlace::Of(Page().UIItemTemplate->Object()).Size();
}

SceneObject& UICustomizationEquipmentSectionSimple::TakeCell(int index) {
    UICustomizationItem& item = Page().ItemPool().GetItemFromPool();
    item.IndexInScroller = index + 1;
    item.OnClick.Clear();
    item.OnClick.Add(this, &UICustomizationEquipmentSectionSimple::ItemReleased);
    item.Setup(items[static_cast<size_t>(index)]);
    return item.Object();
}

void UICustomizationEquipmentSectionSimple::ReturnCell(SceneObject& cell) {
    UICustomizationTabsPage& page = Page();
    page.ItemPool().ReleaseItem(*cell.Get<UICustomizationItem>());
    cell.SetParent(&page.Object(), Keep::Local);
}

void UICustomizationEquipmentSectionSimple::ItemReleased(UICustomizationItem& tapped) {
    if (tapped.IsLocked()) return;
    PlayerCustomizationDataManager& equipment = *PlayerCustomizationDataManager::Instance();
    equipment.Equip(CustomizationSlotId::BallItems, tapped.ItemId());
    equipment.SynchServer();
    ForCells([](SceneObject& cell) { cell.Get<UICustomizationItem>()->SetupStatus(); });
    PlayerData::Instance()->UserProducts->UpdateNewItems(tapped.ItemId());
    Page().RequestCounterUpdate(UICustomizationTabsPage::CustomizationTabs::Effects);
}
