#include "customization/screens/UICustomizationClubsSectionSimple.h"

#include "core/text/Translation.h"
#include "customization/CharacterCustomizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/screens/UIClubsItemSelector.h"
#include "customization/screens/UIPopupInfoStats.h"
#include "customization/screens/Views.h"
#include "engine/data/Text.h"
#include "engine/data/Utf8.h"
#include "ui/screens/UIManager.h"

REGISTER(UICustomizationClubsSectionSimple, ItemGrid) {
    FIELDS(icon, plate);
    METHODS(OnClickInfo);
}

void UICustomizationClubsSectionSimple::OnCreate(const std::any& data, UISectionScroller& scroller) {
    CardSection::OnCreate(data, scroller);
    const UIClubsTerrainData& look = UIClubsTerrainData::Of(kind);
    Views::SetSprite(icon, look.TerrainIcon.Get());
    Views::Paint(plate, look.TerrainBgColor);
}

std::string UICustomizationClubsSectionSimple::Title() const {
    return Translation::Text("terrain_" + Utf8::Lower(std::string(::Name(kind))) + "_tier");
}

std::string UICustomizationClubsSectionSimple::Count() const {
    ClubsManager& clubs = *ClubsManager::Instance();
    const std::vector<Entry> all = Find();
    const bool isOpen = clubs.IsClubTypeUnlocked(kind);
    const auto owned = std::ranges::count_if(all, [&](const Entry& entry) { return isOpen && clubs.GetClub(entry.id)->IsOwned(); });
    return Format("{}/{}", owned, all.size());
}

std::vector<UICustomizationClubsSectionSimple::Entry> UICustomizationClubsSectionSimple::Find() const {
    const CharacterCustomizationManager& catalogue = *CharacterCustomizationManager::Instance();
    std::vector<Entry> found;
    for (const ::Club* club : ClubsManager::Instance()->GetallClubForTerrainType(kind)) {
        const CustomizationItemData* item = catalogue.GetCustomizationItem(club->ID());
        if (club->IsOwned() || (item && item->Config->FoundInBags)) found.push_back({club->ID(), club->GetUISortingValue()});
    }
    return found;
}

void UICustomizationClubsSectionSimple::Fill(UIClubItem& card, int id) {
    card.IsInShop = true;
    card.OnClick.Add(this, &UICustomizationClubsSectionSimple::OnClubReleased);
    card.OnUpgradeClick.Clear();
    card.OnUpgradeClick.Add(this, &UICustomizationClubsSectionSimple::ClubUpgraded);
    card.Setup(*ClubsManager::Instance()->GetClub(id));
}

void UICustomizationClubsSectionSimple::OnClubReleased(UIClubItem& tapped) {
    if (ClubsManager::Instance()->IsEquipped(tapped.ClubId())) return;
    ClubsManager::Instance()->EquipClub(tapped.ClubId());
    RefreshStatus();
    Page().RequestCounterUpdate(UICustomizationTabsPage::CustomizationTabs::Clubs);
    Page().UpdateEquippedClubs();
}

void UICustomizationClubsSectionSimple::RefreshStatus() {
    ForCards([](UIClubItem& card) {
        if (!card.IsBusy()) card.RefreshStatus();
    });
}

void UICustomizationClubsSectionSimple::ClubUpgraded(UIClubItem& item) {
    Page().RequestCounterUpdate(UICustomizationTabsPage::CustomizationTabs::Clubs);
    Page().RequestEquippedClubUpgrade(item);
}

void UICustomizationClubsSectionSimple::EquippedClubUpgraded(const UIClubItem& upgraded) {
    ForCards([&](UIClubItem& card) {
        if (card.ClubId() == upgraded.ClubId()) card.Signal_UpgradeClubRemote();
    });
}

void UICustomizationClubsSectionSimple::OnClickInfo() {
    UIManager::Instance->Show<UIPopupInfoStats>();
}
