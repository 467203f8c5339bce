#pragma once

#include <optional>
#include <string>
#include <tuple>
#include <vector>

#include "core/containers/QueuePool.h"
#include "customization/screens/UIClubItem.h"
#include "customization/screens/UICustomizationItem.h"
#include "engine/canvas/ScrollView.h"
#include "ui/screens/UIObject.h"
#include "ui/scrolling/UISectionScroller.h"

enum class TerrainType;

/// Where players look at what they have, wear it, and make their clubs better. Two tabs: the clubs of each terrain below the bag, and ball
/// skins, trails and hole effects below the ball that wears them. A tap on what is worn brings its section to the top.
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

    /// What the player looks at: after each showing and change of tab, and when he jumps to things of one kind for the ball.
    static inline Event<CustomizationTabs> TabChanged, KindChosen;

    // Set by the layout
    Ref<UISectionScroller> clubsScroller, effectsScroller;
    Ref<CanvasGroup> clubsScrollbar, effectsScrollbar;
    Ref<UIScrollableArea> clubsSection, itemsSection;  // templates
    Ref<UIClubItem> UIClubItemTemplate, EquippedClubItemTemplate;
    Ref<UICustomizationItem> UIItemTemplate;
    Ref<SceneObject> clubsSelected, clubsNormal, effectsSelected, effectsNormal;
    Ref<SceneObject> clubsCounter, effectsCounter;
    Ref<Text> tfClubsCount, tfEffectsCount;
    /// What is worn: above the sections of the open tab, and scrolls with them.
    Ref<RectPlace> TabsSelectorTransform;
    Ref<RectPlace> EquippedClubsGO, EquippedItemsGo;      // its two faces, one for each tab
    Ref<ScrollView> bagStrip;                             // the clubs in the bag, side by side
    std::vector<Ref<UICustomizationItem>> EquippedItems;  // ball, trail, hole effect
    float EnterAnimationOffset = 150, EnterAnimationTime = 0.3f;

    CustomizationTabs openingTab = CustomizationTabs::Clubs;  // afterwards the last one

    /// Makes its cards ahead, so that it opens at once.
    void Prepare();
    // Taps. While the page isn't there yet, they say with what it will open.
    void Signal_ClubsRelease();
    void Signal_EffectsRelease();
    /// A place in the bag, or a group of things for the ball.
    void Signal_EquippedClubReleased(int index);
    void Signal_EquippedItemReleased(int group);

    // For the sections: cards are UIClubItem or UICustomizationItem
    template <typename Card>
    const Card& Template() const {
        if constexpr (std::is_same_v<Card, UIClubItem>)
            return *UIClubItemTemplate;
        else
            return *UIItemTemplate;
    }
    template <typename Card>
    QueuePool<Card>& Pool() {
        std::optional<QueuePool<Card>>& pool = std::get<std::optional<QueuePool<Card>>>(*pools);
        if (!pool) pool.emplace(Template<Card>(), &Object(), cardsMadeAhead);
        return *pool;
    }
    void RequestCounterUpdate(CustomizationTabs tab);
    void RequestEquippedClubUpgrade(const UIClubItem& item);
    void UpdateEquippedClubs();
    void UpdateEquippedItems();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void PlayShowSound() override {}
    void OnFrame() override;

private:
    static constexpr int cardsMadeAhead = 15;  // as many as the largest phone shows

    bool IsEffects() const { return openingTab == CustomizationTabs::Effects; }
    void ShowTab(CustomizationTabs tab);
    void BuildBag();
    void SelectInBag(const std::string& terrain);
    void GoToSection(const std::string& name);
    void BringToTop(const std::string& name);
    Routine EnterSection();
    void ShowCount(CustomizationTabs tab, int count);
    void OnClubChanged(::Club& club);
    void OnBallChanged();
    void RefreshClubs();
    /// There is another catalogue, or the server has said anew what the player has. The page stays where the player has scrolled it.
    void LookUpAnew();
    void RenewSections();
    template <typename Section, typename Kinds>
    static void ForSections(const UISectionScroller& scroller, const Kinds& kinds, void (Section::*action)());
    void OnEquippedClubUpgrade(UIClubItem& item);
    UISectionScroller& Scroller() const { return IsEffects() ? *effectsScroller : *clubsScroller; }
    float HeaderHeight() const;
    std::vector<ScrollableAreaConfiguration> ArrangeSections();

    NotCloned<std::tuple<std::optional<QueuePool<UIClubItem>>, std::optional<QueuePool<UICustomizationItem>>>> pools;
    std::vector<TerrainType> bagTerrains;
    std::vector<Ref<UIClubItem>> bag;
    bool isBuilt[2] = {false, false};  // the sections of each tab, for the present catalogue
    std::string currentlyFirst;        // the section at the top
    RoutineHandle entering;
    float scrolledTo = 0;
};
