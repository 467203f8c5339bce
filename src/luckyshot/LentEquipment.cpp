#include "luckyshot/LentEquipment.h"

#include "config/ConfigurationHandlers.h"
#include "config/TerrainType.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"

void LentEquipment::Remember() {
    own.clear();
    for (CustomizationSlotId slot : {CustomizationSlotId::BallItems, CustomizationSlotId::Clubs})
        if (const std::vector<int>* worn = CustomizationDataHolder::GetDataList(slot)) own[slot] = *worn;
}

void LentEquipment::PutOn(bool isFreeShot) const {
    const GeneralConfigHandler& values = *ConfigurationHandlers::Current().GeneralConfigs;
    const std::string set = isFreeShot ? "luckyShotFree" : "luckyShotPremium";
    if (PlayerCustomizationDataManager* items = PlayerCustomizationDataManager::Instance())
        for (const char* kind : {"Trail", "Skin"}) items->Equip(CustomizationSlotId::BallItems, values.GetIntValue(set + kind, 0));
    if (ClubsManager* clubs = ClubsManager::Instance()) {
        clubs->EquipClub(values.GetIntValue(set + "Club", 0));
        clubs->UtilizeClub(TerrainType::Grass);
        clubs->SetStatsForGoldenShot(values.GetIntArray(set + "CubStats", ','));
    }
}

void LentEquipment::TakeOff() const {
    if (own.empty()) return;
    for (const auto& [slot, worn] : own) CustomizationDataHolder::SetDataList(slot, worn);
    if (PlayerCustomizationDataManager* items = PlayerCustomizationDataManager::Instance()) items->ApplyData();
}
