#pragma once

#include <vector>

#include "engine/canvas/Text.h"
#include "shop/deals/UIShopDealItem.h"
#include "ui/scrolling/UIScrollableArea.h"

struct ShopCard;

/// The club deals, for players who don't have the daily offers yet.
class UIShopDealSection final : public UIScrollableArea {
public:
    Ref<SceneObject> DealsImageObject, reducedFooter;  // a large picture with the time, or just the time
    Ref<Text> TfTimer, TfReducedSubtitle;
    Ref<CanvasGroup> cards;
    Ref<SceneObject> updating;  // between two sets
    std::vector<Ref<UIShopDealItem>> allShopDealItems;

    bool ShouldExist() override;
    void OnCreate(const std::any& data, UISectionScroller& scroller) override;
    bool OnInstantiate(int) override { return true; }

    void OnFrame() override;

private:
    /// Something else in the shop catches the eye.
    static bool IsReduced();
    void SetupCards();
    void OnDealsChanged();
    void OnDealsAreEnding();
    void OnDealCardUpdated(int index, const ShopCard& card);
};
