#pragma once

#include <string_view>
#include <vector>

#include "config/RoomsAbove.h"
#include "menu/UIFooterButton.h"
#include "ui/screens/UIObject.h"

/// The bar at the bottom of the menu pages, with a button for each main page and the badges that draw the player there.
/// Every main page selects its own button when it shows.
class UIFooter final : public UISharedObject, public INewItemsBadge {
public:
    /// In the order of the buttons.
    enum class FooterButtonIds { Shop, Customize, Home, Friends, Leaderboard };

    Ref<SceneObject> upgradeCountGO, badgeNewDealGO, miniBadgeGO, freeRewardBaloonGo;
    Ref<Text> tfUpgradeCount, tfNewDeal, tfMiniBadge, tfFreeRewardBaloon;
    Event<int> ButtonClicked;  // before another page comes

    /// What stands around the page of a button: its title and the player's balances above, the button chosen below.
    static void FramePage(FooterButtonIds page, std::string_view titleKey);
    void SelectButton(FooterButtonIds id);
    /// Takes back its raised looks, and nothing else.
    void ForceDeselectButton(FooterButtonIds id);
    void SetupTexts();
    void ToggleInputEnabled(bool on);
    /// Every few seconds, until the player comes home.
    void StartMainButtonWobble();
    void StopMainButtonWobble() { wobbling.Stop(); }

    // Badges
    /// Clubs that can be upgraded and items that the player hasn't looked at.
    void UpdateUpgradeCount() override;
    void SetBoxCount();
    void OnRefreshBadgeState();
    void ShowNewDeal();
    void ShowMiniBadge();
    void CheckShowFacebookbadgeIncentivizer();
    void ShowIconOnly();
    void HideUIElements() { ShowIconOnly(); }
    void ShowFreeRewards();
    void HideFreeRewards() { freeRewardBaloonGo->SetActive(false); }
    bool IsBubbleNewDealVisible() const { return badgeNewDealGO->IsActiveSelf(); }
    bool IsfreeRewardBaloonVisible() const { return freeRewardBaloonGo->IsActiveSelf(); }
    bool IsNewDealBadgeActive() const { return badgeNewDealGO && badgeNewDealGO->IsActive(); }
    bool IsMiniBadgeActive() const { return miniBadgeGO && miniBadgeGO->IsActive(); }
    bool IsFreeRewardBalloonActive() const { return freeRewardBaloonGo && freeRewardBaloonGo->IsActive(); }
    bool AreBadgesActive() const;

    void Signal_OnNewDealClicked();
    void Signal_OnShop();
    void Signal_OnCustomize();
    void Signal_OnHome();
    void Signal_OnFriends();
    void Signal_OnLeaderboard();

    void OnWake() override;
    void InvokeShowStart() override;

protected:
    void Show() override;

private:
    UIFooterButton& ButtonOf(FooterButtonIds id) { return *footerButtons.at(static_cast<size_t>(id)); }
    bool MayLeaveFor(FooterButtonIds id);
    /// Closes the present page and opens the button's. Null when that isn't there.
    UIObject* GoTo(FooterButtonIds id);
    Routine WobbleMainButton();

    std::vector<Ref<UIFooterButton>> footerButtons;
    RoutineHandle wobbling;
    int currentBoxCount = 0;
};
