#include "debug/play/TESTClubSelection.h"

#include "customization/CharacterCustomizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "engine/data/Text.h"

REGISTER(TESTClubSelection, UIDebugPage) {}

void TESTClubSelection::Write() {
    const ClubsManager* clubs = ClubsManager::Instance();
    const CharacterCustomizationManager* items = CharacterCustomizationManager::Instance();
    const PlayerCustomizationDataManager* worn = PlayerCustomizationDataManager::Instance();
    if (!clubs || !items || !worn) return Line("The player's things aren't known yet.");
    const auto tell = [this](const auto& thing) { Line(Format("{}  {}", thing.ID(), thing.Config->Tag)); };

    Heading("Equipped clubs");
    for (const Club& club : clubs->GetClubList())
        if (clubs->IsEquipped(club.ID())) tell(club);
    Heading("Equipped things");
    for (const CustomizationItemData& item : items->GetAllItems())
        if (worn->IsEquipped(CustomizationSlotId::BallItems, item.ID())) tell(item);
    Heading("All clubs");
    for (const Club& club : clubs->GetClubList()) tell(club);
    Heading("All things");
    for (const CustomizationItemData& item : items->GetAllItems()) tell(item);
}
