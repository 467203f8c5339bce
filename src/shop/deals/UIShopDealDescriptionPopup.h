#pragma once

#include <vector>

#include "customization/screens/UIClubItem.h"
#include "menu/UICurrencyIconConfig.h"
#include "rewards/prizes/UIMultiplePrizePopup.h"
#include "shop/deals/PriceLadder.h"
#include "ui/screens/UIObject.h"

struct DailyOffer;
struct ShopCard;

/// What a deal brings, with its price now: cards of a club, or one or two other things. What was bought shows here; cards can be bought one
/// after the other until none are left.
class UIShopDealDescriptionPopup final : public UIPopup {
public:
    Ref<Text> tfTitle, tfDescription, tfLeft;
    Ref<UIClubItem> clubItem;
    std::vector<Ref<UIPrizeItem>> items;
    Ref<SceneObject> itemsRoot, plus, btBuy, btOk;
    Ref<UICurrencyIconConfig> price;

    static void ShowClubDeal(int index);
    static void ShowDailyOffer(const std::string& offer);

    void Signal_OnBuyRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    /// Null when the deal has gone.
    const PriceLadder* Ladder() const;
    std::vector<int> OnSale() const;  // empty when the deal has gone
    int ClubOnSale() const;           // 0 for other things
    void SetupData();
    void ShowItems(const DailyOffer& offer);
    void ShowPrice();
    void OnClubReleased(UIClubItem& tapped);
    void OnDealCardUpdated(int index, const ShopCard& card);
    void OnOfferUpdated(const DailyOffer& offer);
    void PurchaseFeedback(Prizes& goods);
    void ShowAsOwned(UIPrizeItem& item, const std::shared_ptr<BoxItem>& bought);
    Routine CloseSoon();
    /// Another day's deal of the same name isn't what the player looks at.
    void HideIfGone();
    void Close();

    int idxCard = -1;
    std::string dailyOffer;  // when it's no club deal
    std::vector<int> shown;  // what it sells
};
