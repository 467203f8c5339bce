#include "debug/play/TESTClubSelection.h"

#include "customization/CharacterCustomizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "engine/data/Text.h"

REGISTER(TESTClubSelection, UIDebugPage) {}

void TESTClubSelection::Write() {
    const ClubsManager* clubs = ClubsManager::Instance();
    const CharacterCustomizationManager* items = CharacterCustomizationManager::Instance();
    if (!clubs || !items) return Line("The player's things aren't known yet.");
    const auto tell = [this](const std::string& tag, int id, bool isEquipped) {
        Line(Format("{}  {}{}", id, tag, isEquipped ? "  equipped" : ""), isEquipped ? "green-light" : "white");
    };
    Heading("Clubs");
    for (const Club& club : clubs->GetClubList()) tell(club.Config->Tag, club.ID(), clubs->IsEquipped(club.ID()));
    Heading("Other things");
    const auto* worn = PlayerCustomizationDataManager::Instance();
    for (const CustomizationItemData& item : items->GetAllItems())
        if (item.Group != EquipmentUIGroups::clubs)
            tell(item.Config->Tag, item.ID(), worn && worn->IsEquipped(CustomizationSlotId::BallItems, item.ID()));
}
