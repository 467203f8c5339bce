#include "customization/screens/UICustomizationClubsSectionSimple.h"

#include <algorithm>

#include "config/texts/LocalizationManager.h"
#include "customization/CharacterCustomizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/screens/UIClubItem.h"
#include "customization/screens/UICustomizationTabsPage.h"
#include "customization/screens/UIPopupInfoStats.h"
#include "engine/data/Utf8.h"
#include "ui/screens/UIManager.h"

REGISTER(UICustomizationClubsSectionSimple, ItemGrid) {
    Method("OnClickInfo", &UICustomizationClubsSectionSimple::OnClickInfo);
}

void UICustomizationClubsSectionSimple::TakeData(const std::any& data) {
    terrain = std::any_cast<TerrainType>(data);
}

int UICustomizationClubsSectionSimple::Load() {
    const CharacterCustomizationManager& catalogue = *CharacterCustomizationManager::Instance();
    std::vector<std::pair<float, int>> found;
    for (const ::Club* club : ClubsManager::Instance()->GetallClubForTerrainType(terrain)) {
        const CustomizationItemData* item = catalogue.GetCustomizationItem(club->ID());
        if (club->IsOwned() || (item && item->Config->FoundInBags)) found.emplace_back(-club->GetUISortingValue(), club->ID());
    }
    std::stable_sort(found.begin(), found.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    clubs.clear();
    for (const auto& [order, id] : found) clubs.push_back(id);
    return static_cast<int>(clubs.size());
}

std::string UICustomizationClubsSectionSimple::Title() const {
    return LocalizationManager::GetLocaleString("terrain_" + Utf8::Lower(std::string(::Name(terrain))) + "_tier");
}

Vector2 UICustomizationClubsSectionSimple::CellSize() const {
    return RectPlace::Of(Page().UIClubItemTemplate->Object()).Size();
}

SceneObject& UICustomizationClubsSectionSimple::TakeCell(int index) {
    UIClubItem& item = Page().ClubPool().GetItemFromPool();
    item.IsInShop = true;
    item.IndexInScroller = index + 1;
    item.OnClick.Clear();
    item.OnUpgradeClick.Clear();
    item.OnClick.Add(this, &UICustomizationClubsSectionSimple::OnClubReleased);
    item.OnUpgradeClick.Add(this, &UICustomizationClubsSectionSimple::OnClubUpgraded);
    item.Setup(*ClubsManager::Instance()->GetClub(clubs[static_cast<size_t>(index)]));
    return item.Object();
}

void UICustomizationClubsSectionSimple::ReturnCell(SceneObject& cell) {
    UICustomizationTabsPage& page = Page();
    page.ClubPool().ReleaseItem(*cell.Get<UIClubItem>());
    cell.SetParent(&page.Object(), Keep::Local);
}

void UICustomizationClubsSectionSimple::OnClubReleased(UIClubItem& tapped) {
    if (ClubsManager::Instance()->IsEquipped(tapped.ClubId())) return;
    ClubsManager::Instance()->EquipClub(tapped.ClubId());
    ForCells([](SceneObject& cell) {
        UIClubItem& item = *cell.Get<UIClubItem>();
        if (!item.IsBusy()) item.RefreshStatus();
    });
    Page().RequestCounterUpdate(UICustomizationTabsPage::CustomizationTabs::Clubs);
    Page().UpdateEquippedClubs();
}

void UICustomizationClubsSectionSimple::OnClubUpgraded(UIClubItem& item) {
    Page().RequestCounterUpdate(UICustomizationTabsPage::CustomizationTabs::Clubs);
    Page().RequestEquippedClubUpgrade(item);
}

void UICustomizationClubsSectionSimple::OnEquippedClubUpgraded(const UIClubItem& upgraded) {
    ForCells([&](SceneObject& cell) {
        UIClubItem& item = *cell.Get<UIClubItem>();
        if (item.ClubId() == upgraded.ClubId()) item.Signal_UpgradeClubRemote();
    });
}

void UICustomizationClubsSectionSimple::OnClickInfo() {
    UIManager::Instance->Show<UIPopupInfoStats>();
}
