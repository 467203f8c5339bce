#include "customization/screens/UICustomizationTabsPage.h"

#include <algorithm>

#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "config/texts/LocalizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "customization/screens/UICustomizationClubsSectionSimple.h"
#include "customization/screens/Views.h"
#include "menu/UICurrencyFeedback.h"
#include "menu/UIFooter.h"
#include "menu/UIHeader.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UICustomizationTabsPage, UIPage) {
    using Page = UICustomizationTabsPage;
    Field("clubsScroller", &Page::clubsScroller);
    Field("effectsScroller", &Page::effectsScroller);
    Field("clubsSection", &Page::clubsSection);
    Field("itemsSection", &Page::itemsSection);
    Field("UIClubItemTemplate", &Page::UIClubItemTemplate);
    Field("EquippedClubItemTemplate", &Page::EquippedClubItemTemplate);
    Field("UIItemTemplate", &Page::UIItemTemplate);
    Field("ClubsTab", &Page::ClubsTab);
    Field("EffectsTab", &Page::EffectsTab);
    Field("clubsSelected", &Page::clubsSelected);
    Field("clubsNormal", &Page::clubsNormal);
    Field("effectsSelected", &Page::effectsSelected);
    Field("effectsNormal", &Page::effectsNormal);
    Field("clubsCounter", &Page::clubsCounter);
    Field("effectsCounter", &Page::effectsCounter);
    Field("tfClubsCount", &Page::tfClubsCount);
    Field("tfEffectsCount", &Page::tfEffectsCount);
    Field("EquippedClubsGO", &Page::EquippedClubsGO);
    Field("EquippedItems", &Page::EquippedItems);
    Method("Signal_ClubsRelease", &Page::Signal_ClubsRelease);
    Method("Signal_EffectsRelease", &Page::Signal_EffectsRelease);
    Method("Signal_EquippedClubReleased", &Page::Signal_EquippedClubReleased);
    Method("Signal_EquippedItemReleased", &Page::Signal_EquippedItemReleased);
}

namespace {

using Tabs = UICustomizationTabsPage::CustomizationTabs;
using StateManager::AppStateManager;

constexpr float spaceBelowSection = 26, glideSeconds = 0.35f;
constexpr int cardsMadeAhead = 15;  // as many as the largest phone shows

const TerrainType clubTerrains[] = {TerrainType::Grass,  TerrainType::Sand,   TerrainType::Ice,
                                    TerrainType::Jungle, TerrainType::Cliffs, TerrainType::Sakura};
const EquipmentUIGroups ballGroups[] = {EquipmentUIGroups::skins, EquipmentUIGroups::ballTrail, EquipmentUIGroups::holeEffect};
const int ballTypes[] = {CustomizationTypes::Skin, CustomizationTypes::Trail, CustomizationTypes::HoleEffect};

std::string FirstSection(Tabs tab) {
    return tab == Tabs::Effects ? "skins" : "Grass";
}

int CountNew(bool (*isMeant)(int id)) {
    const std::vector<int>& items = PlayerData::Instance()->UserProducts->GetNewItemsList();
    return static_cast<int>(std::count_if(items.begin(), items.end(), isMeant));
}
int NewClubs() {
    return CountNew([](int id) { return ProductIdsMapper::ProductIsClub(id) || ProductIdsMapper::ProductIsClubQuantity(id); });
}
int NewBallItems() {
    return CountNew([](int id) { return ProductIdsMapper::ProductIsCustomizationItem(id) && !ProductIdsMapper::ProductIsClub(id); });
}

}  // namespace

QueuePool<UIClubItem>& UICustomizationTabsPage::ClubPool() {
    if (!pools->clubs) pools->clubs.emplace(*UIClubItemTemplate, &Object(), cardsMadeAhead);
    return *pools->clubs;
}
QueuePool<UICustomizationItem>& UICustomizationTabsPage::ItemPool() {
    if (!pools->items) pools->items.emplace(*UIItemTemplate, &Object(), cardsMadeAhead);
    return *pools->items;
}

void UICustomizationTabsPage::Prepare() {
    ClubPool();
    ItemPool();
}

// Coming and going

void UICustomizationTabsPage::InvokeShowStart() {
    FirstShow = false;
    UIPage::InvokeShowStart();
    UIManager& screens = *UIManager::Instance;
    screens.Get<UISharedBackground>()->SetSkipAnimation(true);
    screens.Show<UISharedBackground>();
    UIHeader& header = *screens.Show<UIHeader>();
    header.SetupLayout(UIHeader::Layout::ShowPageName);
    header.SetPageDescriptionText(LocalizationManager::GetLocaleString("menu_customize"));
    UIFooter& footer = *screens.Show<UIFooter>();
    footer.SelectButton(UIFooter::FooterButtonIds::Customize);
    footer.HideFreeRewards();

    ClubsManager::Instance()->OnClubDataUpdate.Once(this, &UICustomizationTabsPage::OnClubChanged);
    CharacterCustomizationManager::Instance()->Rebuilt.Once(this, &UICustomizationTabsPage::OnCatalogueRebuilt);
    PlayerCustomizationDataManager::Instance()->OnBallChanged.Once(this, &UICustomizationTabsPage::UpdateEquippedItems);
    ActiveAnimations = 0;
    BuildBag();
    UpdateEquippedClubs();
    UpdateEquippedItems();
    ShowCount(Tabs::Clubs, ClubsManager::Instance()->GetPossibleClubsUpgradeCount() + NewClubs());
    ShowCount(Tabs::Effects, NewBallItems());
    isBuilt[0] = isBuilt[1] = false;
    ShowTab(openingTab);
    if (!AreaToBeShownAtStartUp.empty()) GoToSection(AreaToBeShownAtStartUp);
}

void UICustomizationTabsPage::InvokeHideEnd() {
    ClubsManager::Instance()->OnClubDataUpdate.RemoveAll(this);
    CharacterCustomizationManager::Instance()->Rebuilt.RemoveAll(this);
    PlayerCustomizationDataManager::Instance()->OnBallChanged.RemoveAll(this);
    PlayerData::Instance()->UserProducts->FreeNewItems();
    AreaToBeShownAtStartUp.clear();
    UIPage::InvokeHideEnd();
    UIManager::Instance->Hide<UISharedBackground>();
    AppStateManager::ChangeMinor({});
}

void UICustomizationTabsPage::OnCatalogueRebuilt() {
    isBuilt[0] = isBuilt[1] = false;
    UpdateEquippedItems();
    ShowTab(openingTab);
}

// Tabs

void UICustomizationTabsPage::Signal_ClubsRelease() {
    if (openingTab != Tabs::Clubs) ShowTab(Tabs::Clubs);
}

void UICustomizationTabsPage::Signal_EffectsRelease() {
    UIManager::Instance->Get<UIHeader>()->UpdateCurrency();
    if (openingTab == Tabs::Effects) return;
    if (UICurrencyFeedback* flights = UIManager::Instance->Get<UICurrencyFeedback>()) flights->StopFeedbackAnimation();
    ShowTab(Tabs::Effects);
}

void UICustomizationTabsPage::ShowTab(CustomizationTabs tab) {
    openingTab = tab;
    const bool isEffects = tab == Tabs::Effects;
    Views::Show(ClubsTab, !isEffects);
    Views::Show(EffectsTab, isEffects);
    Views::Show(clubsSelected, !isEffects);
    Views::Show(clubsNormal, isEffects);
    Views::Show(effectsSelected, isEffects);
    Views::Show(effectsNormal, !isEffects);
    if (!std::exchange(isBuilt[isEffects], true)) Scroller().Configure(Sections());
    AppStateManager::Change(isEffects ? StateManager::State::Customize_Balls : StateManager::State::Customize_Clubs, FirstSection(tab));
}

std::vector<ScrollableAreaConfiguration> UICustomizationTabsPage::Sections() const {
    std::vector<ScrollableAreaConfiguration> sections;
    if (openingTab == Tabs::Effects)
        for (EquipmentUIGroups group : ballGroups) sections.push_back({std::string(::Name(group)), itemsSection, group, spaceBelowSection});
    else
        for (TerrainType terrain : clubTerrains)
            sections.push_back({std::string(::Name(terrain)), clubsSection, terrain, spaceBelowSection});
    return sections;
}

void UICustomizationTabsPage::GoToSection(const std::string& name) {
    Scroller().AnimateTo(name, glideSeconds);
    AppStateManager::ChangeMinor(name);
}

// The bag, and what the ball wears

/// A place for each terrain that has clubs of its own.
void UICustomizationTabsPage::BuildBag() {
    if (!bag.empty() || !EquippedClubItemTemplate || !EquippedClubsGO) return;
    for (TerrainType terrain : clubTerrains) {
        if (ClubsManager::Instance()->GetEquippedClubForTerrainType(terrain)->Terrain() != terrain) continue;
        UIClubItem& item = SceneObject::Clone(*EquippedClubItemTemplate, EquippedClubsGO.Get());
        item.Object().SetActive(true);
        const int index = static_cast<int>(bag.size());
        if (Button* button = item.Get<Button>()) button->Clicked.Do(this, [this, index] { Signal_EquippedClubReleased(index); });
        item.OnUpgradeClick.Add(this, &UICustomizationTabsPage::OnBagUpgrade);
        bag.emplace_back(&item);
        bagTerrains.push_back(terrain);
    }
}

void UICustomizationTabsPage::UpdateEquippedClubs() {
    ClubsManager& clubs = *ClubsManager::Instance();
    for (size_t i = 0; i < bag.size(); i++) {
        const ::Club& club = *clubs.GetEquippedClubForTerrainType(bagTerrains[i]);
        if (bag[i]->IsBusy() && bag[i]->ClubId() == club.ID()) continue;
        if (clubs.IsClubTypeUnlocked(bagTerrains[i]))
            bag[i]->Setup(club);
        else
            bag[i]->SetupForEquippedLocked(club);
    }
}

void UICustomizationTabsPage::UpdateEquippedItems() {
    const CharacterCustomizationHandler* ball =
        PlayerCustomizationDataManager::Instance()->GetCustomizationHandlerForSlot(CustomizationSlotId::BallItems);
    for (size_t i = 0; i < EquippedItems.size() && i < std::size(ballTypes); i++) {
        const auto worn = ball ? ball->GetEquippedItemsOfType(ballTypes[i]) : std::vector<const CustomizationItemData*>();
        if (EquippedItems[i]) EquippedItems[i]->Setup(worn.empty() ? -1 : worn.front()->ID());
    }
}

void UICustomizationTabsPage::Signal_EquippedClubReleased(int index) {
    if (index < 0 || index >= static_cast<int>(bag.size())) return;
    for (size_t i = 0; i < bag.size(); i++) bag[i]->SetSelected(static_cast<int>(i) == index);
    GoToSection(std::string(::Name(bagTerrains[static_cast<size_t>(index)])));
}

void UICustomizationTabsPage::Signal_EquippedItemReleased(int group) {
    GoToSection(std::string(::Name(static_cast<EquipmentUIGroups>(group))));
}

void UICustomizationTabsPage::RequestEquippedClubUpgrade(const UIClubItem& upgraded) {
    for (const Ref<UIClubItem>& item : bag)
        if (item && item->ClubId() == upgraded.ClubId()) item->Signal_UpgradeClubRemote();
}

void UICustomizationTabsPage::OnBagUpgrade(UIClubItem& item) {
    for (TerrainType terrain : clubTerrains)
        if (auto* section = dynamic_cast<UICustomizationClubsSectionSimple*>(clubsScroller->GetArea(std::string(::Name(terrain)))))
            section->OnEquippedClubUpgraded(item);
}

// Counters

void UICustomizationTabsPage::OnClubChanged(::Club&) {
    RequestCounterUpdate(Tabs::Clubs);
}

void UICustomizationTabsPage::RequestCounterUpdate(CustomizationTabs tab) {
    if (tab == Tabs::Clubs) ShowCount(tab, ClubsManager::Instance()->GetPossibleClubsUpgradeCount());
    if (tab == Tabs::Effects) ShowCount(tab, NewBallItems());
}

void UICustomizationTabsPage::ShowCount(CustomizationTabs tab, int count) {
    const bool isEffects = tab == Tabs::Effects;
    Views::Show(isEffects ? effectsCounter : clubsCounter, count > 0);
    Views::Write(isEffects ? tfEffectsCount : tfClubsCount, std::to_string(count));
}
