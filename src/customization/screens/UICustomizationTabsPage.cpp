#include "customization/screens/UICustomizationTabsPage.h"

#include <algorithm>
#include <cmath>

#include "config/TerrainType.h"
#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "config/texts/LocalizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "customization/screens/Progress.h"
#include "customization/screens/UICustomizationClubsSectionSimple.h"
#include "customization/screens/UICustomizationEquipmentSectionSimple.h"
#include "customization/screens/Views.h"
#include "engine/math/Easing.h"
#include "engine/time/Clocks.h"
#include "menu/UICurrencyFeedback.h"
#include "menu/UIFooter.h"
#include "menu/UIHeader.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UICustomizationTabsPage, UIPage) {
    FIELDS(clubsScroller, effectsScroller, clubsSection, itemsSection, UIClubItemTemplate, EquippedClubItemTemplate, UIItemTemplate,
           clubsScrollbar, effectsScrollbar, clubsSelected, clubsNormal, effectsSelected, effectsNormal, clubsCounter, effectsCounter,
           tfClubsCount, tfEffectsCount, TabsSelectorTransform, EquippedClubsGO, EquippedItemsGo, bagStrip, EquippedItems,
           EnterAnimationOffset, EnterAnimationTime);
    METHODS(Signal_ClubsRelease, Signal_EffectsRelease, Signal_EquippedClubReleased, Signal_EquippedItemReleased);
}

namespace {

using Tabs = UICustomizationTabsPage::CustomizationTabs;
using StateManager::AppStateManager;

constexpr float spaceBelowSection = 26, glideSeconds = 0.3f;
constexpr float scrollbarFade = 5;   // a second
constexpr double leastScroll = 0.3;  // units in a frame: less is rest

const TerrainType clubTerrains[] = {TerrainType::Grass,  TerrainType::Sand,   TerrainType::Ice,
                                    TerrainType::Jungle, TerrainType::Cliffs, TerrainType::Sakura};
const EquipmentUIGroups ballGroups[] = {EquipmentUIGroups::skins, EquipmentUIGroups::ballTrail, EquipmentUIGroups::holeEffect};
const int ballTypes[] = {CustomizationTypes::Skin, CustomizationTypes::Trail, CustomizationTypes::HoleEffect};

Tabs ConvertGroupToCustomizationTabs(EquipmentUIGroups group) {
    switch (group) {
        case EquipmentUIGroups::ballTrail: return Tabs::Trails;
        case EquipmentUIGroups::holeEffect: return Tabs::Effects;
        default: return Tabs::Skins;
    }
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

void UICustomizationTabsPage::Prepare() {
    Pool<UIClubItem>();
    Pool<UICustomizationItem>();
}

// Coming and going

void UICustomizationTabsPage::InvokeShowStart() {
    FirstShow = false;
    UIPage::InvokeShowStart();
    UIFooter::FramePage(UIFooter::FooterButtonIds::Customize, "menu_customize");
    ClubsManager::Instance()->OnClubDataUpdate.WhileActive(this, &UICustomizationTabsPage::OnClubChanged);
    CharacterCustomizationManager::Instance()->Rebuilt.WhileActive(this, &UICustomizationTabsPage::LookUpAnew);
    PlayerCustomizationDataManager::Instance()->OnDataInitialized.WhileActive(this, &UICustomizationTabsPage::LookUpAnew);
    PlayerCustomizationDataManager::Instance()->OnBallChanged.WhileActive(this, &UICustomizationTabsPage::OnBallChanged);
    ActiveAnimations = 0;
    BuildBag();
    UpdateEquippedClubs();
    UpdateEquippedItems();
    ShowCount(Tabs::Clubs, ClubsManager::Instance()->GetPossibleClubsUpgradeCount() + NewClubs());
    ShowCount(Tabs::Effects, NewBallItems());
    isBuilt[0] = isBuilt[1] = false;
    currentlyFirst = AreaToBeShownAtStartUp;
    ShowTab(openingTab);
}

void UICustomizationTabsPage::InvokeHideEnd() {
    PlayerData::Instance()->UserProducts->FreeNewItems();
    CustomizationDataHolder::CheckWhatWasTold();
    UIPage::InvokeHideEnd();
    UIManager::Instance->Hide<UISharedBackground>();
    AppStateManager::ChangeMinor({});
}

void UICustomizationTabsPage::LookUpAnew() {
    isBuilt[0] = isBuilt[1] = false;
    UpdateEquippedClubs();
    UpdateEquippedItems();
    RenewSections();
}

/// Packs come at any moment; an upgrade is celebrated to its end all the same.
void UICustomizationTabsPage::RenewSections() {
    if (ActiveAnimations == 0 && !std::exchange(isBuilt[IsEffects()], true)) Scroller().RefreshData(ArrangeSections());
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
    if (!IsShown()) return;  // it opens with this tab
    const bool isEffects = IsEffects();
    Views::Show(clubsScroller, !isEffects);
    Views::Show(effectsScroller, isEffects);
    Views::Show(clubsScrollbar, !isEffects);
    Views::Show(effectsScrollbar, isEffects);
    Views::Show(clubsSelected, !isEffects);
    Views::Show(clubsNormal, isEffects);
    Views::Show(effectsSelected, isEffects);
    Views::Show(effectsNormal, !isEffects);
    Views::Show(EquippedClubsGO, !isEffects);
    Views::Show(EquippedItemsGo, isEffects);

    entering.Stop();
    TabsSelectorTransform->SetHeight(HeaderHeight());
    Scroller().SetHeader(*TabsSelectorTransform);
    std::vector<ScrollableAreaConfiguration> sections = ArrangeSections();
    if (!std::exchange(isBuilt[isEffects], true))
        Scroller().Configure(std::move(sections));
    else
        BringToTop(currentlyFirst);
    if (!isEffects) RefreshClubs();  // an upgrade may have been answered meanwhile
    AreaToBeShownAtStartUp = currentlyFirst;
    if (!isEffects) SelectInBag(currentlyFirst);
    TabChanged.Raise(isEffects ? Tabs::Skins : Tabs::Clubs);
    AppStateManager::Change(isEffects ? StateManager::State::Customize_Balls : StateManager::State::Customize_Clubs, currentlyFirst);
}

float UICustomizationTabsPage::HeaderHeight() const {
    return (IsEffects() ? EquippedItemsGo : EquippedClubsGO)->Height();
}

/// The wanted one first, then the others in their usual order.
std::vector<ScrollableAreaConfiguration> UICustomizationTabsPage::ArrangeSections() {
    std::vector<ScrollableAreaConfiguration> sections;
    if (IsEffects())
        for (EquipmentUIGroups group : ballGroups) sections.push_back({std::string(::Name(group)), itemsSection, group, spaceBelowSection});
    else
        for (TerrainType terrain : clubTerrains)
            sections.push_back({std::string(::Name(terrain)), clubsSection, terrain, spaceBelowSection});
    auto first = std::ranges::find(sections, currentlyFirst, &ScrollableAreaConfiguration::Name);
    if (first == sections.end()) first = sections.begin();
    std::rotate(sections.begin(), first, first + 1);
    currentlyFirst = sections.front().Name;
    return sections;
}

void UICustomizationTabsPage::GoToSection(const std::string& name) {
    AreaToBeShownAtStartUp = name;
    if (!IsShown()) return;
    AppStateManager::ChangeMinor(name);
    if (name == std::exchange(currentlyFirst, name)) return;
    if (Scroller().GetState() < UISectionScroller::GenerationState::Initializing)
        Scroller().Configure(ArrangeSections());
    else
        BringToTop(name);
    entering.Stop();
    entering = Start(EnterSection());
}

void UICustomizationTabsPage::BringToTop(const std::string& name) {
    Scroller().ResetScroll();
    Scroller().MyScrollerContent->SetAnchoredPosition({0, 0});
    Scroller().SetAsFirstSibling(name);
}

/// It comes up from below.
Routine UICustomizationTabsPage::EnterSection() {
    for (Progress way(EnterAnimationTime); way.Next(); co_await NextFrame())
        TabsSelectorTransform->SetHeight(HeaderHeight() + EnterAnimationOffset * (1 - Easing::EaseOutCubic(way.part, 0, 1, 1)));
}

/// The bar is seen while the player scrolls.
void UICustomizationTabsPage::OnFrame() {
    RenewSections();
    const float position = Scroller().ScrollPosition();
    const bool isScrolling = std::abs(position - std::exchange(scrolledTo, position)) > leastScroll;
    CanvasGroup* bar = (IsEffects() ? effectsScrollbar : clubsScrollbar).Get();
    if (bar) bar->SetAlpha(std::clamp(bar->Alpha() + (isScrolling ? 1 : -1) * scrollbarFade * FrameTime::Delta(), 0.0f, 1.0f));
}

// The bag, and what the ball wears

/// A place for each terrain that has clubs of its own.
void UICustomizationTabsPage::BuildBag() {
    if (!bag.empty() || !EquippedClubItemTemplate || !bagStrip) return;
    for (TerrainType terrain : clubTerrains) {
        if (ClubsManager::Instance()->GetEquippedClubForTerrainType(terrain)->Terrain() != terrain) continue;
        UIClubItem& item = SceneObject::Clone(*EquippedClubItemTemplate, &bagStrip->content->Object());
        item.Object().SetActive(true);
        const int index = static_cast<int>(bag.size());
        if (Button* button = item.Get<Button>()) button->Clicked.Do(this, [this, index] { Signal_EquippedClubReleased(index); });
        item.OnUpgradeClick.Add(this, &UICustomizationTabsPage::OnEquippedClubUpgrade);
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
    BuildBag();
    if (index < 0 || index >= static_cast<int>(bag.size())) return;
    const std::string terrain(::Name(bagTerrains[static_cast<size_t>(index)]));
    if (IsShown()) SelectInBag(terrain);
    GoToSection(terrain);
}

/// The strip moves until the clubs beside it can be seen, too.
void UICustomizationTabsPage::SelectInBag(const std::string& terrain) {
    for (size_t i = 0; i < bag.size(); i++) {
        const bool isSelected = ::Name(bagTerrains[i]) == terrain;
        bag[i]->SetSelected(isSelected);
        if (isSelected) bagStrip->ScrollTo(RectPlace::Of(bag[i]->Object()), glideSeconds);
    }
}

void UICustomizationTabsPage::Signal_EquippedItemReleased(int group) {
    const auto wanted = static_cast<EquipmentUIGroups>(group);
    const std::string name(::Name(wanted));
    if (IsShown() && name == currentlyFirst) return;
    GoToSection(name);
    if (IsShown()) KindChosen.Raise(ConvertGroupToCustomizationTabs(wanted));
}

void UICustomizationTabsPage::RequestEquippedClubUpgrade(const UIClubItem& upgraded) {
    for (const Ref<UIClubItem>& item : bag)
        if (item && item->ClubId() == upgraded.ClubId()) item->Signal_UpgradeClubRemote();
}

template <typename Section, typename Kinds>
void UICustomizationTabsPage::ForSections(const UISectionScroller& scroller, const Kinds& kinds, void (Section::*action)()) {
    for (const auto& kind : kinds)
        if (auto* section = dynamic_cast<Section*>(scroller.GetArea(std::string(::Name(kind))))) (section->*action)();
}

void UICustomizationTabsPage::RefreshClubs() {
    UpdateEquippedClubs();
    ForSections(*clubsScroller, clubTerrains, &UICustomizationClubsSectionSimple::RefreshStatus);
}

void UICustomizationTabsPage::OnBallChanged() {
    UpdateEquippedItems();
    ForSections(*effectsScroller, ballGroups, &UICustomizationEquipmentSectionSimple::RefreshStatus);
}

void UICustomizationTabsPage::OnEquippedClubUpgrade(UIClubItem& item) {
    for (TerrainType terrain : clubTerrains)
        if (auto* section = dynamic_cast<UICustomizationClubsSectionSimple*>(clubsScroller->GetArea(std::string(::Name(terrain)))))
            section->EquippedClubUpgraded(item);
}

// Counters

void UICustomizationTabsPage::OnClubChanged(::Club&) {
    RequestCounterUpdate(Tabs::Clubs);
    RefreshClubs();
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
