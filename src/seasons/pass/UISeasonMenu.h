#pragma once

#include "core/visual/CountdownShower.h"
#include "seasons/pass/SeasonManager.h"
#include "seasons/pass/UISeasonBar.h"
#include "seasons/pass/UISeasonItemPool.h"
#include "seasons/pass/UISeasonScrollerNextInterestingPrize.h"
#include "seasons/pass/UISeasonScrollerPrizeSection.h"
#include "ui/screens/UIObject.h"
#include "ui/scrolling/UISectionScroller.h"

/// The track of the season. Opens where something waits for the player, and shows him once what has changed since he was here: a new rank,
/// the pass, a rank that he skipped.
class UISeasonMenu final : public UIPage {
public:
    Ref<UISectionScroller> scroller;
    Ref<UIScrollableArea> passSection, prizeSection;  // templates
    Ref<UISeasonItemPool> seasonItemPool;
    Ref<UISeasonBar> bar;
    Ref<UISeasonScrollerNextInterestingPrize> nextInterestingPrize;
    Ref<CountdownShower> countDownShower;
    Ref<ImageView> background, headerImage, barSection, footerBackground, rowShadow;
    Ref<TextGradient> rowMainColor;
    Ref<Text> tfTitle, tfBarDescription, tfExtended;
    Ref<SceneObject> activeGroup, extendedGroup, timerBadge, btPass, btClaimAll;
    Ref<RectPlace> btnHeaderWelcome;

    UISeasonMenu() { BaseOffset = OffsetType::Panel; }

    /// False while the page shows something: taps on the track don't count then.
    bool AreInputsEnabled() const { return !autoScroll && !becomingPremium && !skippingRank; }
    /// A box is about to cover the page; it opens at the same place afterwards.
    static void SaveScrollPosition();
    /// Money flies out of a popup: the player's balances come to meet it.
    void OnClaimPrizeStartCollect(const UIObject& popup);
    /// To the shop's gems, and back to the rank if the player got some.
    void OnCannotAffordSkipRank();

    void Signal_OnPassRelease();
    void Signal_OnClaimAllRelease();
    void Signal_OnWelcomeRelease();
    void Signal_OnBackRelease();

    void InvokeShowStart() override;
    void InvokeHideStart() override;
    void InvokeHideEnd() override;
    void OnBackButton() override { Signal_OnBackRelease(); }
    void OnFrame() override;
    void OnLateFrame() override;

private:
    void SetupBars();
    void BuildScroller();
    float GetScrollerOffsetBasedOnRank(int rankToShow) const;
    int RankToShow() const;
    void Paint();
    void SetHeader();
    void SetFooter();
    void ShowBalances(float seconds);
    void PointToNextPrize();
    bool IsOver() const;

    void OnSeasonStatusChanged();
    void OnSeasonPrizeClaimed(const SeasonManager::ClaimedPrize& prize);
    void OnPlayerBecomePremium();
    void OnRankSkipped();

    Routine ScrollByItself();
    Routine ShowRankUp();
    Routine ShowClaim(SeasonManager::ClaimedPrize prize);
    Routine ShowPass();
    Routine ShowSkippedRank();
    UISeasonScrollerPrizeSection* Prizes() const;

    static inline float savedOffset = -1;  // of the scroller; -1 for none
    std::string shownSeason;
    double hideBalancesAt = -1;  // game time; -1 when they aren't shown
    RoutineHandle autoScroll, becomingPremium, skippingRank;

    struct Errand {
        bool isOn = false, hasSeenShop = false;
        std::uint64_t gemsBefore = 0;
    };
    Errand gemsErrand;  // to the shop
};
