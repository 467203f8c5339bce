#pragma once

#include <vector>

#include "promotions/prize/UIPOMItem.h"
#include "ui/popups/InputBlock.h"
#include "ui/scrolling/UIScrollableArea.h"

/// The section of the shop with the prize promotion: a card for each product that the player needs, and in their place the prize once he
/// has them all.
class UIShopPOMSection final : public UIScrollableArea {
public:
    Ref<SceneObject> headerTransform, prizeContainerTransform, childContainerTransform, treasureTransform, pomItemTemplate;
    Ref<SceneObject> redeemButton, congratsText, ownedFlagObj, boughtAllParticles;
    Ref<POMSeparator> HeaderSeparator, FooterSeparator;
    Ref<ImageView> MiddleGlowUp, MiddleGlowDown;
    Ref<ClipPlayer> SectionAnimator;
    float collapsedHeight = 200;  // once the player has the prize

    void Signal_OnRedeemButtonClick();

    bool ShouldExist() override;
    void OnCreate(const std::any& data, UISectionScroller& scroller) override;
    void OnRefreshData(const std::any& data) override;
    bool OnInstantiate(int phase) override;
    bool OnShow(int phase, bool fromAbove) override;
    void OnDestroying() override;

private:
    void AddItem(size_t index);
    /// Products, the prize to claim, or what is left when the player has it.
    void SetupRedeemButton();
    void OnAcquisitionShown();
    Routine CatchUp();
    void OnItemAnimationEnded();
    void OnPromoDeactivated();
    Routine UnlockPrize();
    Routine Collapse();
    Routine OpenWaitingBoxes();

    Ref<POMBundleContainer> pomBundleContainer;
    std::vector<Ref<UIPOMItem>> allPOMItems;
    int itemsToWaitFor = 0;
    InputBlock untilItemsStandStill;
    static inline bool hasToSeeAnim = false;  // when the section shows the next time
};
