#include "customization/screens/UICustomizationEquipmentSectionSimple.h"

#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "engine/data/Text.h"
#include "engine/data/Utf8.h"

REGISTER(UICustomizationEquipmentSectionSimple, ItemGrid) {}

std::string UICustomizationEquipmentSectionSimple::Title() const {
    return Translation::Text("customizations_category_" + Utf8::Lower(std::string(::Name(kind))));
}

std::string UICustomizationEquipmentSectionSimple::Count() const {
    const CharacterCustomizationManager& catalogue = *CharacterCustomizationManager::Instance();
    return Format("{}/{}", catalogue.GetOwnedFilteredItemsCount(kind), catalogue.GetFilteredItemsCountFoundInBag(kind));
}

std::vector<UICustomizationEquipmentSectionSimple::Entry> UICustomizationEquipmentSectionSimple::Find() const {
    std::vector<Entry> found;
    const ItemFilter findable{.character = FilterBall, .considerFoundInBags = true};
    for (const CustomizationItemData* item : CharacterCustomizationManager::Instance()->GetFilteredItems(kind, findable))
        found.push_back({item->ID(), item->GetUISortingValue()});
    return found;
}

void UICustomizationEquipmentSectionSimple::Fill(UICustomizationItem& card, int id) {
    card.OnClick.Add(this, &UICustomizationEquipmentSectionSimple::ItemReleased);
    card.Setup(id);
}

void UICustomizationEquipmentSectionSimple::ItemReleased(UICustomizationItem& tapped) {
    if (tapped.IsLocked()) return;
    PlayerCustomizationDataManager& equipment = *PlayerCustomizationDataManager::Instance();
    equipment.Equip(CustomizationSlotId::BallItems, tapped.ItemId());
    equipment.SynchServer();
    PlayerData::Instance()->UserProducts->UpdateNewItems(tapped.ItemId());
    Page().RequestCounterUpdate(UICustomizationTabsPage::CustomizationTabs::Effects);
}

void UICustomizationEquipmentSectionSimple::RefreshStatus() {
    ForCards([](UICustomizationItem& card) { card.SetupStatus(); });
}
