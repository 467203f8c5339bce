#pragma once

#include <vector>

#include "engine/canvas/Text.h"
#include "shop/dailydeals/UIDailyDealsOfferItem.h"
#include "shop/deals/UIShopDealItem.h"
#include "shop/freerewards/UIShopFreeCoins.h"
#include "shop/freerewards/UIShopFreeReward.h"
#include "ui/scrolling/UIScrollableArea.h"

/// The day's offers: one large or two smaller ones, and below them free coins, a video's reward and the cards of the day. They come in with
/// a show, once for each set.
class UIShopDailyOffersSection final : public UIScrollableArea {
public:
    Ref<Text> tfSectionName, tfCountdown;
    Ref<SceneObject> offersRow;
    std::string bigOffer = "dailyOfferBig", mediumOffer = "dailyOfferMedium";  // layouts
    Ref<UIShopFreeCoins> freeCoins;
    Ref<UIShopFreeReward> freeRewardItem;
    Ref<UIShopDealItem> clubCard;

    /// The player wants something else in the shop: the show would be in his way.
    static void DoNotShowAnimation();

    bool ShouldExist() override;
    void OnCreate(const std::any& data, UISectionScroller& scroller) override;
    bool OnInstantiate(int) override { return true; }
    bool OnShow(int phase, bool fromAbove) override;

    void OnFrame() override;

private:
    void SetupDailyOffer();
    void SetupClubCard();
    void OnDealsChanged();
    void OnDealsAreEnding();
    void OnDealCardUpdated(const DailyOffer& offer);
    void OnClubDataUpdate(Club& club);
    void ShowAnimationEnters();
    void SetupDealsEnding(bool animated);

    std::vector<Ref<UIDailyDealsOfferItem>> allShopDealItems;
};
