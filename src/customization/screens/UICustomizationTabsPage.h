#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "config/Enumerations.h"
#include "core/containers/QueuePool.h"
#include "customization/CharacterCustomizationManager.h"
#include "customization/screens/UIClubItem.h"
#include "customization/screens/UICustomizationItem.h"
#include "ui/screens/UIObject.h"
#include "ui/scrolling/UISectionScroller.h"

/// Where players look at what they have, wear it, and make their clubs better. Two tabs: the clubs of each terrain below the bag, and ball
/// skins, trails and hole effects below the ball that wears them. A tap on what is worn leads to its section.
class UICustomizationTabsPage final : public UIPage {
public:
    enum class CustomizationTabs { Clubs, Effects, Skins, Trails };

    /// False once the page was seen, or something made it unimportant.
    static inline bool FirstShow = true;
    /// The section at the top of the next showing: a terrain such as "Sand", or a group such as "ballTrail".
    static inline std::string AreaToBeShownAtStartUp;
    /// Upgrades that are being shown: taps on clubs wait for them.
    static inline int ActiveAnimations = 0;
    static void AddAnimation() { ActiveAnimations++; }
    static void RemoveAnimation() { ActiveAnimations = ActiveAnimations > 0 ? ActiveAnimations - 1 : 0; }

    // Set by the layout
    Ref<UISectionScroller> clubsScroller, effectsScroller;
    Ref<UIScrollableArea> clubsSection, itemsSection;  // templates
    Ref<UIClubItem> UIClubItemTemplate, EquippedClubItemTemplate;
    Ref<UICustomizationItem> UIItemTemplate;
    Ref<SceneObject> ClubsTab, EffectsTab;  // what belongs to each
    Ref<SceneObject> clubsSelected, clubsNormal, effectsSelected, effectsNormal;
    Ref<SceneObject> clubsCounter, effectsCounter;
    Ref<Text> tfClubsCount, tfEffectsCount;
    Ref<SceneObject> EquippedClubsGO;
    std::vector<Ref<UICustomizationItem>> EquippedItems;  // ball, trail, hole effect

    CustomizationTabs openingTab = CustomizationTabs::Clubs;  // afterwards the last one

    /// Makes its cards ahead, so that it opens at once.
    void Prepare();
    void Signal_ClubsRelease();
    void Signal_EffectsRelease();
    /// A place in the bag, or a group of things for the ball.
    void Signal_EquippedClubReleased(int index);
    void Signal_EquippedItemReleased(int group);

    // For the sections
    QueuePool<UIClubItem>& ClubPool();
    QueuePool<UICustomizationItem>& ItemPool();
    void RequestCounterUpdate(CustomizationTabs tab);
    void RequestEquippedClubUpgrade(const UIClubItem& item);
    void UpdateEquippedClubs();
    void UpdateEquippedItems();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void PlayShowSound() override {}

private:
    void ShowTab(CustomizationTabs tab);
    void BuildBag();
    void GoToSection(const std::string& name);
    void ShowCount(CustomizationTabs tab, int count);
    void OnClubChanged(::Club& club);
    void OnCatalogueRebuilt();
    void OnBagUpgrade(UIClubItem& item);
    UISectionScroller& Scroller() const { return openingTab == CustomizationTabs::Effects ? *effectsScroller : *clubsScroller; }
    std::vector<ScrollableAreaConfiguration> Sections() const;

    struct Pools {
        std::optional<QueuePool<UIClubItem>> clubs;
        std::optional<QueuePool<UICustomizationItem>> items;
    };
    NotCloned<Pools> pools;
    std::vector<TerrainType> bagTerrains;
    std::vector<Ref<UIClubItem>> bag;
    bool isBuilt[2] = {false, false};  // the sections of each tab, for the present catalogue
};
